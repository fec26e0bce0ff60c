#include "dsp/effects/ModulatedDelay.h"

#include "dsp/effects/MixedStage.h"

namespace juce::dsp
{

void ModulatedDelay::prepare (double newSampleRate)
{
    sampleRate = newSampleRate;
    depth.prepare (sampleRate);
    feedback.prepare (sampleRate);

    for (auto* memory : { &leftMemory, &rightMemory })
        memory->setLength ((int) (0.0071 * sampleRate) + 3);
}

void ModulatedDelay::reset (int fadeInSamples) noexcept
{
    phase = 0.0f;
    leftMemory.reset (fadeInSamples);
    rightMemory.reset (fadeInSamples);
}

void ModulatedDelay::setParameters (const FlangerParameters& p, bool atOnce) noexcept
{
    phaseStep = jlimit (0.01f, 20.0f, p.rate) / (float) sampleRate;
    depth.set (jlimit (0.0f, 1.0f, p.depth * 0.01f), atOnce);
    feedback.set (jlimit (-0.99f, 0.99f, p.feedback * 0.01f), atOnce); // at 1 it would grow for ever
}

void ModulatedDelay::process (float* left, float* right, int numSamples) noexcept
{
    const auto sweep = depth.advance (numSamples);
    const auto returned = feedback.advance (numSamples);
    const auto samplesPerMs = (float) (0.001 * sampleRate);
    constexpr auto level = 0.707f;

    float delays[maxPieceSize];

    for (int i = 0; i < numSamples; ++i)
    {
        const auto triangle = 2.0f * std::abs (2.0f * phase - 1.0f) - 1.0f;
        delays[i] = samplesPerMs * (0.1f + 3.5f * (1.0f + sweep.at (i) * triangle));
        phase += phaseStep;
        phase -= phase >= 1.0f ? 1.0f : 0.0f;
    }

    const auto processChannel = [&] (SampleMemory& storedMemory, float* samples)
    {
        auto memory = std::move (storedMemory); // its counters stay in registers

        for (int i = 0; i < numSamples; ++i)
        {
            const auto whole = (uint32) delays[i];
            const auto fraction = delays[i] - (float) whole;
            const auto delayed = memory.get (whole + 1) * (1.0f - fraction) + memory.get (whole + 2) * fraction;

            memory.write (samples[i] + returned.at (i) * delayed);
            samples[i] = level * (samples[i] + delayed);
        }

        storedMemory = std::move (memory);
    };

    processChannel (leftMemory, left);
    processChannel (rightMemory, right);
}

} // namespace juce::dsp
