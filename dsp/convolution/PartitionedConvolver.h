#pragma once

#include "dsp/convolution/PartitionedResponse.h"

namespace juce::dsp
{

/** Convolves stereo sound without latency, in calls of any size. */
class PartitionedConvolver
{
public:
    PartitionedConvolver();
    ~PartitionedConvolver();

    /** Allocates for responses of this length; of longer ones the end is missing. */
    void prepare (int longestResponse);

    /** Audio thread: forgets the sound and takes another response. */
    void start (PartitionedResponse::Ptr newResponse) noexcept;
    void stop() noexcept                                       { response = nullptr; }
    const PartitionedResponse* getResponse() const noexcept    { return response.get(); }

    /** While there is a response. Input and output are different buffers. */
    void process (const float* const* input, float* const* output, int numSamples) noexcept;

private:
    class Level;

    void processDirectPart (const float* const* input, float* const* output, int numSamples) noexcept;

    PartitionedResponse::Ptr response;
    std::vector<std::unique_ptr<Level>> levels;
    std::array<std::array<float, (size_t) (2 * directLength + 16)>, 2> recent {}; // the sums read some samples too far
    int position = 0; // in the smallest block
};

} // namespace juce::dsp
