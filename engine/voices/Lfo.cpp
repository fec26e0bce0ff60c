/*
 * Moves a phase through its cycle, reads the chosen shape there and lets the output follow at a
 * limited speed. The phase and the random targets go on whatever the shape, so a change of shape
 * keeps the place in the cycle.
 */
#include "engine/voices/Lfo.h"

namespace voices
{
    void Lfo::prepare (double newSampleRate) noexcept
    {
        sampleRate = newSampleRate;
    }

    float Lfo::advance (const LfoSettings& settings, int numSamples) noexcept
    {
        const auto cycles = settings.rate * (double) numSamples / sampleRate;
        phase += cycles;

        // A new target is drawn once a cycle. Both targets begin at 0, so sampleAndHold and random
        // stay at 0 through the first cycle.
        if (phase >= 1.0)
        {
            phase -= std::floor (phase);
            previousTarget = target;
            target = random.nextFloat() * 2.0f - 1.0f;
        }

        const auto wanted = getShape (settings.shape, (float) cycles);

        // The first value is taken at once instead of gliding up from 0.
        if (std::exchange (isFirst, false))
            return value = wanted;

        // At 44100 Hz, 32 samples allow a change of 0.73, so a jump from -1 to 1 takes three such
        // steps.
        const auto furthest = (float) (numSamples / (0.001 * sampleRate)); // from end to end in 2 ms
        return value += juce::jlimit (-furthest, furthest, wanted - value);
    }

    float Lfo::getShape (LfoSettings::Shape shape, float cyclesPassed) noexcept
    {
        const auto position = (float) phase;
        const auto sine = std::sin (juce::MathConstants<float>::twoPi * position);
        const auto saw = 2.0f * position - 1.0f;

        switch (shape)
        {
            case LfoSettings::Shape::sine:              return sine;
            case LfoSettings::Shape::saw:               return saw;
            case LfoSettings::Shape::square:            return position < 0.5f ? 1.0f : -1.0f;
            // The shift by a quarter makes it start at 0 and rise like the sine, with its peak at
            // 0.25.
            case LfoSettings::Shape::triangle:          return 1.0f - 4.0f * std::abs (std::fmod (position + 0.25f, 1.0f) - 0.5f);
            case LfoSettings::Shape::sampleAndHold:     return target;
            case LfoSettings::Shape::sineAndSaw:        return 0.5f * (sine + saw);

            case LfoSettings::Shape::random:
                // Half a cosine leads from the old target to the new one, which is the old one of
                // the next cycle, so the curve has no jumps.
                return previousTarget + (target - previousTarget) * (0.5f - 0.5f * std::cos (juce::MathConstants<float>::pi * position));

            case LfoSettings::Shape::noise:
            {
                // A low-pass at 8 times the rate; the gain keeps its loudness whatever the rate.
                const auto keep = std::exp (-juce::MathConstants<float>::twoPi * 8.0f * cyclesPassed);
                noise = keep * noise + std::sqrt (1.0f - keep * keep) * (random.nextFloat() * 2.0f - 1.0f);
                // Only the result is limited; the filter's own state may go beyond 1.
                return juce::jlimit (-1.0f, 1.0f, noise);
            }
        }

        return 0.0f;
    }
}
