#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

/** Keeps the output within full scale and leaves alone what is. The gain falls together with the peak that would have
    passed it, so the signal makes no step; 200 ms after the last such peak it is back. */
class LevelGuard
{
public:
    void prepare (double sampleRate) noexcept;
    void reset() noexcept;

    /** Unless it is active, loud peaks pass too; a gain that has fallen still rises without a step. */
    void process (juce::AudioBuffer<float>&, bool isActive) noexcept;

private:
    int holdLength = 1, riseLength = 1; // samples
    int holdLeft = 0;
    float gain = 1.0f, rise = 0.0f; // per sample
};
