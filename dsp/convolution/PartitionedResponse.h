#pragma once

#include "dsp/convolution/ConvolutionLayout.h"
#include "dsp/convolution/StereoTransform.h"

namespace juce::dsp
{

/** A stereo impulse response in the form that PartitionedConvolver works with. Never changes. */
class PartitionedResponse final : public ReferenceCountedObject
{
public:
    using Ptr = ReferenceCountedObjectPtr<PartitionedResponse>;

    explicit PartitionedResponse (const AudioBuffer<float>& response);

    int getLength() const noexcept                                { return length; }

    /** directLength numbers. */
    const float* getReversedStart (int channel) const noexcept    { return reversedStart[(size_t) channel].data(); }

    int getNumPartitions (int level) const noexcept               { return levels[(size_t) level].numPartitions; }
    SplitSpectrum getPartition (int level, int channel, int partition) const noexcept;

private:
    struct Level
    {
        int numPartitions = 0;
        std::vector<float> spectra;
    };

    int length;
    std::array<std::array<float, (size_t) directLength>, 2> reversedStart {};
    mutable std::array<Level, convolutionLevels.size()> levels;
};

/** Decodes an audio file in memory, drops the silence at its ends, brings it to the sample rate and to an even
    loudness. Null when the file can't be read. */
PartitionedResponse::Ptr loadResponse (const void* fileData, size_t fileSize, double sampleRate);

} // namespace juce::dsp
