#pragma once

#include "model/instrument/EffectParameters.h"

#include <cmath>

/** How long a delay and some reverbs behind it go on after the last sound, down to -60 dB. The delay's time is taken as it
    stands, whether it is synced or not. */
inline double getEffectTailSeconds (const DelayParameters& delay, int numReverbs) noexcept
{
    constexpr double largestRoomSeconds = 13.0;
    const auto feedback = std::fmin (delay.feedback * 0.01, 0.99);
    const auto repeats = feedback > 0.0 ? std::log (0.001) / std::log (feedback) : 0.0;

    return (delay.mix > 0.0f ? delay.timeMs * 0.001 * (1.0 + repeats) : 0.0) + numReverbs * largestRoomSeconds;
}
