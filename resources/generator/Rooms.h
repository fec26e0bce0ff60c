#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

#include <array>

/** Seconds until a sound has faded by 60 dB, at 63, 125, 250 Hz and so on up to 16 kHz. */
using DecayTimes = std::array<float, 9>;

struct Room
{
    float length, width, height;    // metres
    DecayTimes decayTimes;
};

constexpr double roomSampleRate = 44100.0;

/** The room's stereo response without the direct sound: its walls' reflections first, growing into a dense tail. */
juce::AudioBuffer<float> renderRoom (const Room& room, int numFrames);

/** A hanging steel sheet, two pick-ups on it: high notes arrive first, and there are no single echoes. */
juce::AudioBuffer<float> renderPlate (const DecayTimes& decayTimes, int numFrames);
