#pragma once

#include <map>

/** Remembers where the files below some folders are, by name, so that looking for one doesn't walk the folders each time.
    Any thread.
*/
class AssetIndex
{
public:
    /** The first file of that name by path order, anywhere below the folder; a file that doesn't exist when there is none. */
    juce::File find (const juce::File& folder, const juce::String& fileName);

private:
    struct Folder
    {
        std::map<juce::String, juce::File> files;
        juce::uint32 readAtMs = 0;
        bool wasRead = false;
    };

    juce::CriticalSection lock;
    std::map<juce::String, Folder> folders;
};
