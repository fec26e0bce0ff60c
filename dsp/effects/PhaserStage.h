#pragma once

#include "dsp/effects/GlidingValue.h"
#include "model/EffectParameters.h"

#include <juce_dsp/juce_dsp.h>

namespace juce::dsp
{

/** The framework's phaser with a centre frequency that glides. */
class PhaserStage
{
public:
    void prepare (double newSampleRate);
    void reset() noexcept    { phaser.reset(); }
    void setParameters (const PhaserParameters&, bool atOnce) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

private:
    double sampleRate = 44100.0;
    Phaser<float> phaser;
    GlidingValue centreOctave;
};

} // namespace juce::dsp
