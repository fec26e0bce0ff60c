#pragma once

/** What the installer builder script is told: the product, how to name its installers, and the files that they put on a customer's
    computer. */
struct InstallerManifest
{
    /** Its type first, then its sources and destinations, each after its key. */
    using Members = std::vector<std::pair<juce::String, juce::String>>;

    static constexpr auto installerNameKey = "installerName"; // without what tells the system
    static constexpr auto firstVersion = "1.0.0";
    static constexpr auto programFilesFolder = "{autopf}\\{#ProductName}";

    juce::String toJson() const;

    juce::String productName, productVersion = firstVersion, manufacturer;
    juce::String eula, readme; // like all sources, relative to the manifest
    juce::String windowsDefaultDir = programFilesFolder;
    std::vector<Members> payloads;
};

/** The first part of the names of the manifest and the texts beside it. */
juce::String getInstallerBaseName (const juce::String& productName);

/** With forward slashes. */
juce::String getSourcePath (const juce::File& file, const juce::File& manifestFolder);

/** Where a customer's Windows keeps the plug-in's data. */
juce::String getWindowsDataDestination (const juce::String& productName, const juce::String& manufacturer);
