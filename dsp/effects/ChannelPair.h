#pragma once

#include <cstdint>

namespace juce::dsp
{

/** Left and right of one moment; arithmetic and comparisons treat both at once. */
using ChannelPair = double __attribute__ ((vector_size (16)));
using PairBits = std::uint64_t __attribute__ ((vector_size (16)));

inline ChannelPair both (double value) noexcept    { return ChannelPair { value, value }; }

inline ChannelPair load (const float* left, const float* right, int index) noexcept
{
    return ChannelPair { (double) left[index], (double) right[index] };
}

inline void store (ChannelPair value, float* left, float* right, int index) noexcept
{
    left[index] = (float) value[0];
    right[index] = (float) value[1];
}

inline ChannelPair smaller (ChannelPair a, ChannelPair b) noexcept    { return a < b ? a : b; }
inline ChannelPair larger (ChannelPair a, ChannelPair b) noexcept     { return a > b ? a : b; }
inline ChannelPair magnitude (ChannelPair a) noexcept                  { return (ChannelPair) ((PairBits) a & INT64_MAX); }

/** The size of a with the signs of b. */
inline ChannelPair withSignOf (ChannelPair a, ChannelPair b) noexcept
{
    constexpr auto sign = (std::uint64_t) 1 << 63;
    return (ChannelPair) (((PairBits) a & ~sign) | ((PairBits) b & sign));
}

/** 2 to the power of x, to 8 digits, for x between -1000 and 1000. */
inline ChannelPair fastExp2 (ChannelPair x) noexcept
{
    constexpr double rounder = 0x1.8p52; // added, it leaves the nearest integer in the lowest bits
    const auto shifted = x + rounder;
    const auto f = x - (shifted - rounder);
    const auto power = (ChannelPair) (((PairBits) shifted + 1023) << 52);

    return power * (1.0 + f * (0.693147180559945 + f * (0.240226506959101 + f * (0.0555041086648216
                 + f * (0.00961812910762848 + f * (0.00133335581464284 + f * (0.000154035303933816 + f * 0.0000152527338040598)))))));
}

} // namespace juce::dsp
