#pragma once

#include "dsp/effects/AudioDetector.h"
#include "dsp/effects/GlidingValue.h"
#include "model/instrument/EffectParameters.h"

namespace juce::dsp
{

/** Compresses each channel on its own, with a soft knee of 10 dB. */
class RCompressorProcessor
{
public:
    void prepare (double sampleRate);
    void reset (int) noexcept    { detector.reset(); }
    void setParameters (const CompressorParameters&, bool atOnce) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

private:
    AudioDetector detector;
    GlidingValue attack, release;          // log2 of ms
    GlidingValue threshold, slope, makeup; // dB, dB out per dB in above the threshold less 1, dB
};

} // namespace juce::dsp
