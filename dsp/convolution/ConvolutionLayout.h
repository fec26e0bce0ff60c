#pragma once

#include <array>

namespace juce::dsp
{

/** How a response is cut up. Its first samples are multiplied out one by one, so there is no latency. Longer and
    longer partitions, done as spectra, follow. Those of a level with two blocks of lead need not be ready at once:
    their work is spread over a whole block, so that no call is much heavier than another. */
struct ConvolutionLevel
{
    int blockSize;
    int leadBlocks;

    constexpr int getStart() const noexcept    { return blockSize * leadBlocks; }
};

constexpr int directLength = 64;
constexpr std::array convolutionLevels { ConvolutionLevel { 64, 1 }, ConvolutionLevel { 512, 2 }, ConvolutionLevel { 4096, 2 } };

static_assert (convolutionLevels[0].getStart() == directLength);

} // namespace juce::dsp
