#pragma once

#include <cstdint>

namespace juce::dsp
{

/** Left and right of one moment; arithmetic and comparisons treat both at once. */
using StereoSample = double __attribute__ ((vector_size (16)));
using StereoBits = std::uint64_t __attribute__ ((vector_size (16)));

inline StereoSample both (double value) noexcept    { return StereoSample { value, value }; }

inline StereoSample load (const float* left, const float* right, int index) noexcept
{
    return StereoSample { (double) left[index], (double) right[index] };
}

inline void store (StereoSample value, float* left, float* right, int index) noexcept
{
    left[index] = (float) value[0];
    right[index] = (float) value[1];
}

inline StereoSample smaller (StereoSample a, StereoSample b) noexcept    { return a < b ? a : b; }
inline StereoSample larger (StereoSample a, StereoSample b) noexcept     { return a > b ? a : b; }
inline StereoSample magnitude (StereoSample a) noexcept                  { return (StereoSample) ((StereoBits) a & INT64_MAX); }

/** The size of a with the signs of b. */
inline StereoSample withSignOf (StereoSample a, StereoSample b) noexcept
{
    constexpr auto sign = (std::uint64_t) 1 << 63;
    return (StereoSample) (((StereoBits) a & ~sign) | ((StereoBits) b & sign));
}

/** 2 to the power of x, to 8 digits, for x between -1000 and 1000. */
inline StereoSample fastExp2 (StereoSample x) noexcept
{
    constexpr double rounder = 0x1.8p52; // added, it leaves the nearest integer in the lowest bits
    const auto shifted = x + rounder;
    const auto f = x - (shifted - rounder);
    const auto power = (StereoSample) (((StereoBits) shifted + 1023) << 52);

    return power * (1.0 + f * (0.693147180559945 + f * (0.240226506959101 + f * (0.0555041086648216
                 + f * (0.00961812910762848 + f * (0.00133335581464284 + f * (0.000154035303933816 + f * 0.0000152527338040598)))))));
}

/** Logarithm to base 2, to 8 digits, of a positive x. */
inline StereoSample fastLog2 (StereoSample x) noexcept
{
    constexpr std::uint64_t rootOfHalf = 0x3fe6a09e667f3bcd, one = 0x3ff0000000000000, fraction = 0x000fffffffffffff;
    const auto bits = (StereoBits) x + (one - rootOfHalf);
    const auto exponent = (StereoSample) ((StereoBits) (bits >> 52) | 0x4330000000000000) - (0x1p52 + 1023.0);
    const auto mantissa = (StereoSample) ((bits & fraction) + rootOfHalf); // around 1

    const auto s = (mantissa - 1.0) / (mantissa + 1.0);
    const auto s2 = s * s;
    return exponent + s * (2.88539008177793 + s2 * (0.961796693925976 + s2 * (0.577078016355585 + s2 * (0.412198583111132 + s2 * 0.320598897975325))));
}

} // namespace juce::dsp
