#pragma once

#include <juce_core/juce_core.h>

#include <array>

namespace ASPiK
{

/** Left and right, side by side so that the processor computes both at once. */
using StereoSample = std::array<double, 2>;

/** Hands one or two channels to process (StereoSample*, int numSamples), piece by piece. */
template <typename Process>
void processAsStereo (float* const* channels, int numChannels, int numSamples, Process&& process)
{
    // However many boosts a damaged state piles up, what leaves is a number that the rest of the program can take.
    const auto toOutput = [] (double sample) { return (float) juce::jlimit (-1000.0, 1000.0, sample); };

    std::array<StereoSample, 128> piece;
    auto* const left = channels[0];
    auto* const right = channels[numChannels > 1 ? 1 : 0];

    for (int start = 0; start < numSamples; start += (int) piece.size())
    {
        const auto numInPiece = juce::jmin ((int) piece.size(), numSamples - start);

        for (int i = 0; i < numInPiece; ++i)
            piece[(size_t) i] = { left[start + i], right[start + i] };

        process (piece.data(), numInPiece);

        for (int i = 0; i < numInPiece; ++i)
        {
            right[start + i] = toOutput (piece[(size_t) i][1]);
            left[start + i] = toOutput (piece[(size_t) i][0]); // the last word when there is one channel
        }
    }
}

} // namespace ASPiK
