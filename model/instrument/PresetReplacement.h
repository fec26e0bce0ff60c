#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** While one lives, presets come to and leave an instrument's tree without a word. Then each InstrumentParameters over it takes them all
    at once, as a new instrument: telling of thousands one by one, each listener would list all of them anew each time. */
class PresetReplacement
{
public:
    explicit PresetReplacement (juce::ValueTree instrument) : node (std::move (instrument))    { node.setProperty (mark, true, nullptr); }
    ~PresetReplacement()                                                                       { node.removeProperty (mark, nullptr); }

    inline static const juce::Identifier mark { "presetsAreBeingReplaced" };

private:
    juce::ValueTree node;

    JUCE_DECLARE_NON_COPYABLE (PresetReplacement)
};
