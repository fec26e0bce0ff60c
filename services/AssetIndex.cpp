#include "services/AssetIndex.h"

static std::map<juce::String, juce::File> findFilesByName (const juce::File& folder)
{
    auto found = folder.findChildFiles (juce::File::findFiles, true, "*", juce::File::FollowSymlinks::noCycles);
    found.sort();

    std::map<juce::String, juce::File> files;

    for (const auto& file : found)
        files.emplace (file.getFileName(), file); // keeps the first

    return files;
}

juce::File AssetIndex::find (const juce::File& folder, const juce::String& fileName)
{
    static constexpr juce::uint32 minMsBetweenReads = 2000; // many pictures can be missing at once

    const juce::ScopedLock scopedLock { lock };
    auto& index = folders[folder.getFullPathName()];

    for (;;)
    {
        if (const auto found = index.files.find (fileName); found != index.files.end() && found->second.existsAsFile())
            return found->second;

        const auto now = juce::Time::getMillisecondCounter();

        if (index.wasRead && now - index.readAtMs < minMsBetweenReads)
            return {};

        index.files = findFilesByName (folder);
        index.readAtMs = juce::Time::getMillisecondCounter();
        index.wasRead = true;
    }
}
