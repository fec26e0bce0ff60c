#pragma once

#include "dsp/effects/ChannelPair.h"
#include "dsp/effects/GlidingValue.h"
#include "dsp/filters/GlidingFilter.h"
#include "model/instrument/EffectParameters.h"

namespace juce::dsp
{

/** Class-A tube preamp: three triodes, a high shelf and a fourth triode between two level controls. */
class Distortion
{
public:
    void prepare (double newSampleRate);
    void reset (int) noexcept;
    void setParameters (const DistortionParameters&, bool atOnce) noexcept;
    void process (float* left, float* right, int numSamples) noexcept;

    /** Clips softly, turns the sign, and takes away what is near 0 Hz and 12 dB of the bass. */
    struct Triode
    {
        /** The two filters behind the curve, as one section. */
        struct Filter
        {
            explicit Filter (double sampleRate) noexcept;
            double a0, a1, a2, b1, b2;
        };

        ChannelPair process (ChannelPair x, const Filter&) noexcept;

        ChannelPair state1 {}, state2 {};
    };

private:
    double sampleRate = 44100.0;
    GlidingValue inputGain, outputGain; // dB
    Triode::Filter triodeFilter { 44100.0 };
    Triode triodes[4];
    ASPiK::GlidingFilter highShelf;
};

} // namespace juce::dsp
