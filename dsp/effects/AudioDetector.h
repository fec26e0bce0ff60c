#pragma once

#include "dsp/effects/ChannelPair.h"

#include <cmath>

namespace juce::dsp
{

/** Follows the peaks of each channel with a time for rising and one for falling. */
class AudioDetector
{
public:
    void prepare (double newSampleRate) noexcept
    {
        sampleRate = newSampleRate;
        update();
        reset();
    }

    void reset() noexcept    { level = both (0.0); }

    void setTimes (double newAttackMs, double newReleaseMs) noexcept
    {
        if (newAttackMs == attackMs && newReleaseMs == releaseMs)
            return;

        attackMs = newAttackMs;
        releaseMs = newReleaseMs;
        update();
    }

    ChannelPair process (ChannelPair x) noexcept
    {
        const auto peak = magnitude (x);
        level = (peak > level ? attack : release) * (level - peak) + peak;
        return level;
    }

private:
    void update() noexcept
    {
        // In its time the level covers 63.2 % of a step; 0 ms follows at once.
        const auto keepPerSample = [this] (double ms) { return std::exp (std::log (0.368) / (ms * sampleRate * 0.001)); };
        attack = both (keepPerSample (attackMs));
        release = both (keepPerSample (releaseMs));
    }

    double sampleRate = 44100.0, attackMs = 0.0, releaseMs = 0.0;
    ChannelPair attack {}, release {}, level {};
};

} // namespace juce::dsp
