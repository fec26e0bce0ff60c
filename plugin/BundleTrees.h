#pragma once

#include <map>

/** The trees in a bundle's files, read once for all its instances. Hold it in a juce::SharedResourcePointer.

    They can be large with their pictures and fonts, but copies share all their texts.
*/
class BundleTrees
{
public:
    /** Any thread but the audio thread. Invalid when the file can't be read. */
    juce::ValueTree getCopy (const juce::File&);

private:
    struct Entry
    {
        std::pair<juce::Time, juce::int64> version; // the author may export again while a host runs
        juce::ValueTree tree;
    };

    juce::CriticalSection lock;
    std::map<juce::File, Entry> entries;
};
