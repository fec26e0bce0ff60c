#include "dsp/effects/StereoPhaser.h"

#include "dsp/effects/MixedStage.h"

namespace juce::dsp
{

constexpr double lowestFrequency = 20.0;

void StereoPhaser::prepare (double newSampleRate)
{
    sampleRate = newSampleRate;
    octaves = std::log2 (jmin (20000.0, 0.49 * sampleRate) / lowestFrequency);
    sine.prepare (sampleRate);

    for (auto* value : { &centre, &depth, &feedback })
        value->prepare (sampleRate);

    reset (0);
}

void StereoPhaser::reset (int) noexcept
{
    sine.restart();
    lastOutput = both (0.0);

    for (auto& state : states)
        state = both (0.0);
}

void StereoPhaser::setParameters (const PhaserParameters& p, bool atOnce) noexcept
{
    const auto centreOctaves = std::log2 (jmax (lowestFrequency, (double) p.centreFrequency) / lowestFrequency);

    sine.setRate (jlimit (0.0f, 20.0f, p.rate));
    centre.set ((float) jlimit (0.0, 1.0, centreOctaves / octaves), atOnce);
    depth.set (jlimit (0.0f, 1.0f, p.depth * 0.01f), atOnce);
    feedback.set (jlimit (-0.99f, 0.99f, p.feedback * 0.01f), atOnce); // at 1 it would grow for ever

    if (atOnce)
        coefficient = getCoefficient (0.0f);
}

double StereoPhaser::getCoefficient (float sineValue) const noexcept
{
    const auto place = jlimit (0.0f, 1.0f, centre.get() + 0.5f * depth.get() * sineValue);
    const auto g = std::tan (MathConstants<double>::pi * lowestFrequency * std::exp2 (place * octaves) / sampleRate);
    return (g - 1.0) / (g + 1.0);
}

void StereoPhaser::process (float* left, float* right, int numSamples) noexcept
{
    constexpr int updateInterval = 16;

    float sweep[maxPieceSize];
    sine.fill (sweep, numSamples);

    auto memories = states; // in registers while the loop runs
    auto last = lastOutput;

    for (int start = 0; start < numSamples; start += updateInterval)
    {
        const auto count = jmin (updateInterval, numSamples - start);
        centre.advance (count);
        depth.advance (count);
        const auto returned = feedback.advance (count);
        const auto step = (getCoefficient (sweep[start + count - 1]) - coefficient) / count;

        for (int i = 0; i < count; ++i)
        {
            coefficient += step;

            auto x = load (left, right, start + i) - last * (double) returned.at (i);

           #pragma GCC unroll 8
            for (auto& memory : memories)
            {
                const auto y = coefficient * x + memory;
                memory = x - coefficient * y;
                x = y;
            }

            last = x;
            store (last, left, right, start + i);
        }
    }

    lastOutput = last;
    states = memories;
}

} // namespace juce::dsp
