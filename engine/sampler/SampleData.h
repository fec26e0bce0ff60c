#pragma once

#include <vector>

#include <juce_core/juce_core.h>

/** The sound of one audio file in memory: mono, or stereo with its channels interleaved, as the sampler's reader wants it. */
class SampleData final : public juce::ReferenceCountedObject
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<SampleData>;

    /** Silent frames before the first and after the last one, so that the reader needs no tests at the ends. */
    static constexpr int margin = 8;

    SampleData (int channels, int frames, double rate);

    /** Frames -margin to numFrames + margin - 1 may be read. */
    const float* getFrame (int index) const noexcept    { return samples.get() + (size_t) (index + margin) * (size_t) numChannels; }
    float* getFrame (int index) noexcept                { return samples.get() + (size_t) (index + margin) * (size_t) numChannels; }

    const int numChannels, numFrames;
    const double sampleRate;

private:
    juce::HeapBlock<float> samples;
};
