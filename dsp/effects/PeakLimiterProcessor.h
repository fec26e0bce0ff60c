#pragma once

#include "dsp/effects/AudioDetector.h"

namespace juce::dsp
{

/** Holds the peaks of each channel at -10 dB. */
class PeakLimiterProcessor
{
public:
    void prepare (double sampleRate);
    void reset (int) noexcept    { detector.reset(); }
    void setParameters (bool /*atOnce*/) noexcept {}
    void process (float* left, float* right, int numSamples) noexcept;

private:
    AudioDetector detector;
};

} // namespace juce::dsp
