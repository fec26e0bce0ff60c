#pragma once

#include "dsp/effects/GlidingValue.h"
#include "dsp/effects/LowFrequencySine.h"
#include "dsp/effects/SampleMemory.h"
#include "model/instrument/EffectParameters.h"

/** A copy of the sound whose delay a sine sweeps around 15 ms. */
class SineChorus
{
public:
    void prepare (double newSampleRate);
    void reset (int fadeInSamples) noexcept;
    void setParameters (const ChorusParameters&, bool atOnce) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

private:
    double sampleRate = 44100.0;
    juce::dsp::LowFrequencySine sine;
    juce::dsp::GlidingValue depth { 0.2 }; // it moves the delay, so a fast change would bend the pitch
    juce::dsp::SampleMemory leftMemory, rightMemory;
};
