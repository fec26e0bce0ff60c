#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** The settings of one sample as atomics. Written on the message thread, read anywhere. */
class SampleValues final : public juce::ReferenceCountedObject
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<SampleValues>;

    SampleValues() = default;
    explicit SampleValues (const juce::ValueTree& sample)    { followAll (sample); }

    std::atomic<int> rootNote { 60 }, keyStart { 0 }, keyEnd { 127 }, velStart { 0 }, velEnd { 127 };
    std::atomic<int> length { 0 }, start { 0 }, end { 0 }, loopStart { 0 }, loopEnd { 0 };  // frames of the file
    std::atomic<int> loopMode { 0 }, rrGroup { 1 };
    std::atomic<float> loopFade { 0.0f };                                                   // % of the loop
    std::atomic<float> gain { 0.0f }, pan { 0.0f }, tune { 0.0f };                          // dB, -100 to 100, semitones
    std::atomic<float> fadeIn { 0.0f }, fadeOut { 0.0f };                                   // s
    std::atomic<float> decayPct { 100.0f }, sustainPct { 100.0f };
    std::atomic<bool> oneShot { false }, reversed { false };

    /** No setting: the engine found no room in memory for the sound. */
    std::atomic<bool> isLeftOut { false };

    /** Message thread. */
    void followAll (const juce::ValueTree& sample);
};
