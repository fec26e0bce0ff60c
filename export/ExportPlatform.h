#pragma once

/** What an export has to know about the system it runs on. Tests make up other systems, so that every branch runs anywhere. */
struct ExportPlatform
{
    static ExportPlatform getCurrent();

    bool isLinux() const                            { return ! isMac && ! isWindows; }

    /** The system whose plug-in is a copy of the prebuilt bundle: this one, but on Windows macOS. */
    const char* getBundleSystem() const             { return isLinux() ? "Linux" : "macOS"; }

    juce::File getExecutableFolder() const;

    /** Where things that come with the program may lie: inside it, beside it, and in the folders it is installed to. */
    std::vector<juce::File> findInstalled (const juce::String& path) const;

    bool isMac = false, isWindows = false;
    juce::String moduleFolder = "MacOS";            // in a bundle's Contents, with the code
    juce::File application;                         // on macOS the bundle
    juce::File sharedFolder;                        // for all users of the computer; there may be none
    std::vector<juce::File> programFolders;         // where Windows installs the program
    std::vector<juce::File> vst3Folders;            // where hosts look for plug-ins; the first that can be written serves
    juce::File audioUnitFolder;
    juce::StringArray protectedFolders;             // no place for an export

    // Whole paths, or names for the search path
    juce::String xattr = "/usr/bin/xattr", codesign = "/usr/bin/codesign", python = "python3", cmake = "cmake";

    int installerTimeoutMs = 600000, configureTimeoutMs = 300000, compileTimeoutMs = 1200000;
};
