#pragma once

#include "export/ExportJob.h"
#include "export/bundle/VantrelPluginInfo.h"

class Replacements;

/** The plug-in for Windows: a zip with one VST3 bundle in it. On false errorText says why. */

/** The prebuilt Windows plug-in that is copied, a bundle or a single module; no file when there is none. */
juce::File findWindowsShell (PluginType, const ExportPlatform&);

inline constexpr auto noWindowsShellText = "Windows VST3 export requires Vantrel running on Windows, or a bundled "
                                           "prebuilt Windows VST3 shell.";

/** From the shell, or on Windows, without one, by compiling. An older zip stays unless the new one is whole. */
bool exportWindowsVST3Plugin (const ExportJob&, const juce::File& zip, const VantrelPluginInfo::Data&, juce::String& errorText);

/** The same, unpacked into the folder. */
bool exportVST3FromStandalone (const ExportJob&, const juce::File& folder, const VantrelPluginInfo::Data&, juce::String& errorText);

/** Unpacks such a zip to where hosts look for plug-ins. */
bool installVST3ZipToDawFolder (const ExportJob&, const juce::File& zip, Replacements&, juce::File& installed,
                                juce::String& errorText);
