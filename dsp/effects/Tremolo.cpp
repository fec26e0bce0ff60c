#include "dsp/effects/Tremolo.h"

#include "dsp/effects/MixedStage.h"

namespace juce::dsp
{

enum { sineWave, squareWave, risingSaw };

void Tremolo::prepare (double sampleRate)
{
    sine.prepare (sampleRate);
    amount.prepare (sampleRate);
    largestShapeStep = (float) (2.0 / (0.001 * sampleRate)); // the edges of square and saw take 1 ms
    isStarting = true;
}

void Tremolo::setParameters (const TremoloParameters& p) noexcept
{
    sine.setRate (jlimit (0.01f, 20.0f, p.rate));
    waveform = p.waveform;
    amount.set (jlimit (0.0f, 1.0f, p.mix * 0.01f) * jlimit (0.0f, 1.0f, p.depth * 0.01f));
}

void Tremolo::process (float* left, float* right, int numSamples) noexcept
{
    if (amount.isZero())
    {
        isStarting = true;
        return;
    }

    float shapes[maxPieceSize];
    const auto phase = sine.getPhase(), step = sine.getStep();
    sine.fill (shapes, numSamples);

    if (waveform == squareWave)
    {
        for (int i = 0; i < numSamples; ++i)
            shapes[i] = std::fmod (phase + step * i, 1.0) < 0.5 ? 1.0f : -1.0f;
    }
    else if (waveform == risingSaw)
    {
        for (int i = 0; i < numSamples; ++i)
            shapes[i] = (float) (2.0 * std::fmod (phase + step * i, 1.0) - 1.0);
    }

    if (std::exchange (isStarting, false))
        shape = shapes[0];

    const auto depth = amount.advance (numSamples);

    for (int i = 0; i < numSamples; ++i)
    {
        shape += jlimit (-largestShapeStep, largestShapeStep, shapes[i] - shape);
        const auto gain = 1.0f - 0.5f * depth.at (i) * (shape + 1.0f);
        left[i] *= gain;
        right[i] *= gain;
    }
}

} // namespace juce::dsp
