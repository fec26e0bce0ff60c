#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

/** A preset's output gain as a factor. At the bottom of its fader, -60 dB, it is silence. */
inline float getOutputGain (float decibels) noexcept
{
    return juce::Decibels::decibelsToGain (juce::jmin (decibels, 12.0f), -60.0f);
}
