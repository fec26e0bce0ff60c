#pragma once

#include "dsp/effects/GlidingValue.h"
#include "model/instrument/EffectParameters.h"

/** Compresses both channels by the louder one, so that the stereo picture stays where it is. */
class LinkedCompressor
{
public:
    void prepare (double newSampleRate);
    void reset (int) noexcept    { level = silence; }
    void setParameters (const CompressorParameters&, bool atOnce) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

private:
    static constexpr float silence = -100.0f;

    double sampleRate = 44100.0;
    float attack = 0.0f, release = 0.0f;            // what stays of the level after a sample
    float level = silence;                          // dB
    juce::dsp::GlidingValue threshold, slope, makeup; // dB, dB taken per dB above the threshold, dB
};
