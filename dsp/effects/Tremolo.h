#pragma once

#include "dsp/effects/GlidingValue.h"
#include "dsp/effects/LowFrequencySine.h"
#include "model/instrument/EffectParameters.h"

namespace juce::dsp
{

/** Lets the volume rise and fall. */
class Tremolo
{
public:
    void prepare (double newSampleRate);
    void setParameters (const TremoloParameters&) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

private:
    LowFrequencySine sine;
    int waveform = 0;
    float shape = 0.0f, largestShapeStep = 1.0f; // shape: -1 loud, 1 quiet
    bool isStarting = true;
    GlidingValue amount;
};

} // namespace juce::dsp
