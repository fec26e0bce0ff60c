#pragma once

#include <juce_dsp/juce_dsp.h>

namespace juce::dsp
{

/** The sine that moves an effect. Settings may change while it runs. */
class LowFrequencySine
{
public:
    void prepare (double newSampleRate) noexcept    { sampleRate = newSampleRate; restart(); }
    void restart() noexcept                         { phase = 0.0; }
    void setRate (float hertz) noexcept             { step = hertz / sampleRate; }

    /** The next sample's place in the period, 0 to 1. */
    double getPhase() const noexcept    { return phase; }

    void fill (float* values, int numValues) noexcept
    {
        for (int i = 0; i < numValues; ++i)
        {
            auto turns = (float) phase + (float) step * (float) i;
            turns -= turns >= 1.0f ? 1.0f : 0.0f;
            values[i] = -FastMathApproximations::sin (MathConstants<float>::twoPi * (turns - 0.5f));
        }

        advance (numValues);
    }

    void advance (int numValues) noexcept
    {
        phase += step * numValues;
        phase -= std::floor (phase);
    }

    double getStep() const noexcept    { return step; }

private:
    double sampleRate = 44100.0, phase = 0.0, step = 0.0;
};

} // namespace juce::dsp
