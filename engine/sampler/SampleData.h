#pragma once

/** The sound of one audio file in memory: mono, or stereo with the channels interleaved, as the voices want it. */
class SampleData final : public juce::ReferenceCountedObject
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<SampleData>;

    /** Silent frames before the first and after the last one, so that a voice needs no tests there. */
    static constexpr int margin = 80;

    /** Silence. Throws std::bad_alloc when there is no room for it. */
    SampleData (int channels, int frames, double rate)
        : numChannels (channels), numFrames (frames), sampleRate (rate),
          samples ((size_t) channels * (size_t) (frames + 2 * margin), true)
    {
    }

    ~SampleData() override    { numFreedBytes += (juce::int64) sizeof (float) * numChannels * numFrames; }

    /** Of all sounds, since somebody last set it to 0. */
    static inline std::atomic<juce::int64> numFreedBytes { 0 };

    /** Index -margin to numFrames + margin - 1. */
    const float* getFrame (int index) const noexcept    { return samples.get() + (index + margin) * (juce::int64) numChannels; }
    float* getFrame (int index) noexcept                { return samples.get() + (index + margin) * (juce::int64) numChannels; }

    const int numChannels, numFrames;
    const double sampleRate;

private:
    const juce::HeapBlock<float, true> samples;
};
