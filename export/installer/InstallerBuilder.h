#pragma once

#include "export/installer/InstallerFiles.h"

/** Runs build_installer.py, which makes installers of a manifest with the tools of macOS or Windows. Not for the message
    thread. */
struct InstallerBuilder
{
    /** No file when it isn't installed. One that merely lies in the working folder is not taken. */
    static juce::File findScript (const ExportPlatform&);

    /** The system is "macos" or "windows". For Windows, without compiling, only the script for Inno Setup is made. */
    bool run (const juce::String& system, bool compile, juce::String& output) const;

    /** What a run has made, as the manifest names it. The ending is "-macOS.pkg", "-Windows-Setup.exe" or ".iss". */
    juce::File getProduct (const char* ending) const;

    ExportPlatform platform;
    juce::File script, manifest, outputFolder;
    std::function<bool()> shouldStop;
    juce::String startFailure = "Could not start installer builder.";
};

/** The installers for those of the export's platforms that this system can serve, in the output folder's Installers. */
InstallerOutcome buildPluginInstallers (const ExportJob&, const juce::File& manifest, Replacements&);
