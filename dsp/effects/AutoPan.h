#pragma once

#include "dsp/effects/GlidingValue.h"
#include "dsp/effects/LowFrequencySine.h"
#include "model/instrument/EffectParameters.h"

namespace juce::dsp
{

/** Moves the sound from side to side; the quieter side loses half at most. */
class AutoPan
{
public:
    void prepare (double sampleRate);
    void setParameters (const AutoPanParameters&) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

private:
    LowFrequencySine sine;
    GlidingValue amount;
};

} // namespace juce::dsp
