#pragma once

#include "model/instrument/EffectParameters.h"

#include <cmath>

/** How long a delay goes on after the last sound, down to -60 dB. Its time is taken as it stands, whether it is synced or not. */
inline double getEffectTailSeconds (const DelayParameters& delay) noexcept
{
    const auto feedback = std::fmin (delay.feedback * 0.01, 0.99);
    const auto repeats = feedback > 0.0 ? std::log (0.001) / std::log (feedback) : 0.0;

    return delay.mix > 0.0f ? delay.timeMs * 0.001 * (1.0 + repeats) : 0.0;
}

/** The same for the framework's reverb: its deepest tones, which damping spares, in the longest of its combs. */
inline double getEffectTailSeconds (const ReverbParameters& reverb) noexcept
{
    constexpr auto longestCombSeconds = 1640.0 / 44100.0;
    const auto feedback = 0.7 + 0.28 * std::fmax (0.0, std::fmin (reverb.size * 0.01, 1.0));

    return reverb.mix > 0.0f ? longestCombSeconds * (1.0 + std::log (0.001) / std::log (feedback)) : 0.0;
}
