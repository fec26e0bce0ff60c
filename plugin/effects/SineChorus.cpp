#include "plugin/effects/SineChorus.h"

#include "dsp/effects/MixedStage.h"

constexpr float centreMs = 15.0f, sweepMs = 10.0f;

void SineChorus::prepare (double newSampleRate)
{
    sampleRate = newSampleRate;
    sine.prepare (sampleRate);
    depth.prepare (sampleRate);

    for (auto* memory : { &leftMemory, &rightMemory })
        memory->setLength ((int) ((centreMs + sweepMs) * 0.001 * sampleRate) + 3);
}

void SineChorus::reset (int fadeInSamples) noexcept
{
    sine.restart();
    leftMemory.reset (fadeInSamples);
    rightMemory.reset (fadeInSamples);
}

void SineChorus::setParameters (const ChorusParameters& p, bool atOnce) noexcept
{
    sine.setRate (juce::jlimit (0.0f, 20.0f, p.rate));
    depth.set (juce::jlimit (0.0f, 1.0f, p.depth * 0.01f), atOnce);
}

void SineChorus::process (float* left, float* right, int numSamples) noexcept
{
    float sweep[juce::dsp::maxPieceSize];
    sine.fill (sweep, numSamples);

    const auto d = depth.advance (numSamples);
    const auto samplesPerMs = (float) (sampleRate * 0.001);

    const auto processChannel = [&] (juce::dsp::SampleMemory& storedMemory, float* samples)
    {
        auto memory = std::move (storedMemory); // its counters stay in registers

        for (int i = 0; i < numSamples; ++i)
        {
            const auto delay = (centreMs + sweepMs * d.at (i) * sweep[i]) * samplesPerMs;
            const auto whole = (juce::uint32) delay;
            const auto fraction = delay - (float) whole;

            memory.write (samples[i]);
            samples[i] = memory.get (whole + 1) * (1.0f - fraction) + memory.get (whole + 2) * fraction;
        }

        storedMemory = std::move (memory);
    };

    processChannel (leftMemory, left);
    processChannel (rightMemory, right);
}
