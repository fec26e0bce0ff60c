#pragma once

#include "dsp/filters/GlidingFilter.h"
#include "model/instrument/EffectParameters.h"

namespace juce::dsp
{

/** Three bands: low shelf, peak and high shelf, or peaks only. A band at 0 dB leaves the sound untouched. */
class Equalizer
{
public:
    enum Shape { shelvesAndBell, threeBells };

    explicit Equalizer (Shape bandShape = shelvesAndBell) noexcept : shape (bandShape) {}

    void prepare (double newSampleRate);
    void setParameters (const EqualizerParameters&) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

private:
    const Shape shape;
    double sampleRate = 44100.0;
    bool isFresh = true;
    EqualizerParameters parameters;
    ASPiK::GlidingFilter lowBand, midBand, highBand;
};

} // namespace juce::dsp
