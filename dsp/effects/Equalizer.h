#pragma once

#include "dsp/filters/GlidingFilter.h"
#include "model/instrument/EffectParameters.h"

namespace juce::dsp
{

/** Three bands: low shelf, peak and high shelf. A band at 0 dB leaves the sound untouched. */
class Equalizer
{
public:
    void prepare (double newSampleRate);
    void setParameters (const EqualizerParameters&) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

private:
    double sampleRate = 44100.0;
    bool isFresh = true;
    EqualizerParameters parameters;
    ASPiK::GlidingFilter lowBand, midBand, highBand;
};

} // namespace juce::dsp
