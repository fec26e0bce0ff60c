#pragma once

#include <juce_core/juce_core.h>

namespace juce::dsp
{

/** A setting that glides to its new value, so that turning or switching it makes no click.
    Each piece of sound gets a straight line of it. */
class GlidingValue
{
public:
    struct Line
    {
        float start, step; // value at the first sample, change per sample
        bool isFlat() const noexcept    { return exactlyEqual (step, 0.0f); }
        float at (int sample) const noexcept    { return start + step * (float) sample; }
    };

    explicit GlidingValue (double glideSeconds = 0.02) : seconds (glideSeconds) {}

    /** The next set() jumps. */
    void prepare (double sampleRate) noexcept
    {
        glideSamples = jmax (1, roundToInt (seconds * sampleRate));
        isFresh = true;
    }

    void set (float newTarget, bool atOnce = false) noexcept
    {
        if (isFresh || atOnce)
        {
            current = target = newTarget;
            samplesLeft = 0;
            isFresh = false;
        }
        else if (! exactlyEqual (target, newTarget))
        {
            target = newTarget;
            samplesLeft = glideSamples;
        }
    }

    Line advance (int numSamples) noexcept
    {
        if (samplesLeft == 0)
            return { current, 0.0f };

        const auto start = current;
        current = numSamples < samplesLeft ? start + (target - start) * ((float) numSamples / (float) samplesLeft) : target;
        samplesLeft = jmax (0, samplesLeft - numSamples);
        return { start, (current - start) / (float) numSamples };
    }

    float get() const noexcept         { return current; }
    bool isMoving() const noexcept     { return samplesLeft > 0; }

    /** Nothing to hear now, nor on the way. */
    bool isZero() const noexcept       { return ! isMoving() && exactlyEqual (current, 0.0f); }

private:
    double seconds;
    float current = 0.0f, target = 0.0f;
    int glideSamples = 1, samplesLeft = 0;
    bool isFresh = true;
};

} // namespace juce::dsp
