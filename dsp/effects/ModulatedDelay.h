#pragma once

#include "dsp/effects/GlidingValue.h"
#include "dsp/effects/SampleMemory.h"
#include "model/instrument/EffectParameters.h"

namespace juce::dsp
{

/** Flanger: the sound and a copy of it that a triangle sweeps between 0.1 and 7.1 ms. */
class ModulatedDelay
{
public:
    void prepare (double newSampleRate);
    void reset (int fadeInSamples) noexcept;
    void setParameters (const FlangerParameters&, bool atOnce) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

private:
    double sampleRate = 44100.0;
    float phase = 0.0f, phaseStep = 0.0f; // turns
    GlidingValue depth { 0.2 }, feedback; // the depth moves the delay, so a fast change would bend the pitch
    SampleMemory leftMemory, rightMemory;
};

} // namespace juce::dsp
