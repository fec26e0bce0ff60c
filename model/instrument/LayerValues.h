#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** The settings of one layer of samples as atomics. Written on the message thread, read anywhere. */
class LayerValues final : public juce::ReferenceCountedObject
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<LayerValues>;

    LayerValues() = default;
    explicit LayerValues (const juce::ValueTree& layer)    { followAll (layer); }

    std::atomic<int> keyStart { 0 }, keyEnd { 127 };
    std::atomic<float> gain { 0.0f }, pan { 0.0f };                                                         // dB, -100 to 100
    std::atomic<float> attackPct { 100.0f }, decayPct { 100.0f }, sustainPct { 100.0f }, releasePct { 100.0f };
    std::atomic<float> pitchShift { 0.0f };                                                                 // 0 to 1

    /** Message thread. */
    void followAll (const juce::ValueTree& layer);
};
