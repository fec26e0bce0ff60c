#pragma once

#include "model/instrument/EffectParameters.h"

#include <juce_core/juce_core.h>

#include <array>

/** The time that a delay's settings ask for at this tempo. */
inline float getDelayTimeMs (const DelayParameters& p, double tempoBpm) noexcept
{
    /** Length of each of delayDivisionStrs in quarter notes. */
    constexpr std::array<double, 15> lengths
    {
        4.0, 2.0, 3.0, 4.0 / 3.0,
        1.0, 1.5, 2.0 / 3.0,
        0.5, 0.75, 1.0 / 3.0,
        0.25, 0.375, 1.0 / 6.0,
        0.125, 1.0 / 12.0
    };

    return p.sync ? (float) (60000.0 / tempoBpm * lengths[(size_t) juce::jlimit (0, 14, p.division)]) : p.timeMs;
}
