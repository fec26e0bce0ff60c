#include "engine/voices/SweptFilter.h"

namespace voices
{
    namespace
    {
        constexpr float damping = juce::MathConstants<float>::sqrt2;
        constexpr double fadeSeconds = 0.005;
    }

    void SweptFilter::prepare (double newSampleRate) noexcept
    {
        sampleRate = newSampleRate;
        reset();
    }

    void SweptFilter::reset() noexcept
    {
        states[0] = states[1] = {};
        now = {};
        perSample = {};
        wet = wetPerSample = highPass = highPassPerSample = 0.0f;
    }

    void SweptFilter::startStep (const Range& range, const Modulation& modulation, int samplesInStep) noexcept
    {
        const auto octaves = range.highPass ? modulation.filterOctaves : -modulation.filterOctaves;
        const auto highest = (float) juce::jmin (20000.0, 0.45 * sampleRate);
        const auto frequency = juce::jlimit (10.0f, highest, range.openFrequency * std::exp2 (octaves));
        const auto g = std::tan (juce::MathConstants<float>::pi * frequency / (float) sampleRate);

        Coefficients target;
        target.a1 = 1.0f / (1.0f + g * (g + damping));
        target.a2 = g * target.a1;
        target.a3 = g * target.a2;

        const auto targetHighPass = range.highPass ? 1.0f : 0.0f;

        if (wet <= 0.0f)
        {
            states[0] = states[1] = {};
            now = target;
            highPass = targetHighPass;
        }

        const auto share = 1.0f / (float) samplesInStep;
        const auto furthest = (float) (samplesInStep / (fadeSeconds * sampleRate));
        const auto targetWet = juce::jlimit (wet - furthest, wet + furthest, modulation.usesFilter ? 1.0f : 0.0f);

        perSample = { (target.a1 - now.a1) * share, (target.a2 - now.a2) * share, (target.a3 - now.a3) * share };
        highPassPerSample = (targetHighPass - highPass) * share;
        wetPerSample = (targetWet - wet) * share;
    }

    void SweptFilter::process (float* left, float* right, int numSamples) noexcept
    {
        const auto filter = [this] (State& state, float input)
        {
            const auto difference = input - state.second;
            const auto band = now.a1 * state.first + now.a2 * difference;
            const auto low = state.second + now.a2 * state.first + now.a3 * difference;

            state.first = 2.0f * band - state.first;
            state.second = 2.0f * low - state.second;

            const auto high = input - damping * band - low;
            return input + wet * (low + highPass * (high - low) - input);
        };

        for (int i = 0; i < numSamples; ++i)
        {
            now.a1 += perSample.a1;
            now.a2 += perSample.a2;
            now.a3 += perSample.a3;
            highPass += highPassPerSample;
            wet += wetPerSample;

            left[i] = filter (states[0], left[i]);
            right[i] = filter (states[1], right[i]);
        }

        if (wet < 1.0e-4f && wetPerSample < 0.0f)
            wet = 0.0f;
    }
}
