#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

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

        float at (int sample) const noexcept    { return start + step * (float) sample; }
        bool isAlways (float value) const noexcept    { return exactlyEqual (step, 0.0f) && exactlyEqual (start, value); }
    };

    explicit GlidingValue (double glideSeconds = 0.02) : seconds (glideSeconds) {}

    /** Back to 0; the next set() jumps. */
    void prepare (double sampleRate) noexcept
    {
        glideSamples = jmax (1, roundToInt (seconds * sampleRate));
        current = target = 0.0f;
        samplesLeft = 0;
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

    /** The same for a value in dB: a straight line between the factors. */
    Line advanceAsGain (int numSamples) noexcept
    {
        const auto start = Decibels::decibelsToGain (current);

        if (samplesLeft == 0)
            return { start, 0.0f };

        advance (numSamples);
        return { start, (Decibels::decibelsToGain (current) - start) / (float) numSamples };
    }

    float get() const noexcept         { return current; }
    bool isMoving() const noexcept     { return samplesLeft > 0; }

    /** At 0, and to stay there. */
    bool isZero() const noexcept       { return samplesLeft == 0 && exactlyEqual (current, 0.0f); }

private:
    double seconds;
    float current = 0.0f, target = 0.0f;
    int glideSamples = 1, samplesLeft = 0;
    bool isFresh = true;
};

} // namespace juce::dsp
