#pragma once

/** The content of a pack's package, which may come from anybody. It lies in a hidden folder beside the packs, so that there is
    room wherever they have it and installing only renames; what wasn't installed goes with this object. Any thread.
*/
class UnpackedPackage
{
public:
    UnpackedPackage (const juce::File& package, const juce::File& expansionsFolder, const std::function<bool()>& shouldStop = {});
    ~UnpackedPackage();

    juce::String error; // empty when it's ready to be installed
    juce::File pack;

private:
    const juce::File folder;

    JUCE_DECLARE_NON_COPYABLE (UnpackedPackage)
};
