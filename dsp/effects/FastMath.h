#pragma once

#include <bit>
#include <cstdint>

namespace juce::dsp
{

// Without branches and calls, so that the compiler does four at once in a loop.

/** 2 to the power of x, to 6 digits, for x between -126 and 126. */
inline float fastExp2 (float x) noexcept
{
    constexpr float rounder = 0x1.8p23f; // added, it leaves the nearest integer in the lowest bits
    const auto shifted = x + rounder;
    const auto f = x - (shifted - rounder);
    const auto power = std::bit_cast<float> ((std::bit_cast<std::uint32_t> (shifted) + 127) << 23);

    return power * (1.0f + f * (0.69314718f + f * (0.24022651f + f * (0.05550411f + f * (0.00961813f + f * 0.00133336f)))));
}

/** Logarithm to base 2, to 6 digits, of a normal positive number. */
inline float fastLog2 (float x) noexcept
{
    constexpr std::uint32_t rootOfHalf = 0x3f3504f3, one = 0x3f800000, fraction = 0x007fffff;
    const auto bits = std::bit_cast<std::uint32_t> (x) + (one - rootOfHalf);
    const auto mantissa = std::bit_cast<float> ((bits & fraction) + rootOfHalf); // around 1

    const auto s = (mantissa - 1.0f) / (mantissa + 1.0f);
    const auto s2 = s * s;
    return (float) ((std::int32_t) (bits >> 23) - 127) + s * (2.88539008f + s2 * (0.96179669f + s2 * (0.57707802f + s2 * 0.41219858f)));
}

} // namespace juce::dsp
