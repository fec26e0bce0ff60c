#pragma once

/** What an export has to know about the system it runs on. Tests make up other systems, so that every branch runs anywhere. */
struct ExportPlatform
{
    static ExportPlatform getCurrent();

    bool isLinux() const                            { return ! isMac && ! isWindows; }

    /** The system whose plug-in is a copy of the prebuilt bundle: this one, but on Windows macOS. */
    const char* getBundleSystem() const             { return isLinux() ? "Linux" : "macOS"; }

    bool isMac = false, isWindows = false;
    juce::String moduleFolder = "MacOS";            // in a bundle's Contents, with the code
    juce::File application;                         // on macOS the bundle
    juce::File sharedFolder;                        // for all users of the computer; there may be none
    std::vector<juce::File> vst3Folders;            // where hosts look for plug-ins; the first that can be written serves
    juce::StringArray protectedFolders;             // no place for an export
    juce::String xattr = "/usr/bin/xattr", codesign = "/usr/bin/codesign";
};
