#include "dsp/effects/AutoPan.h"

#include "dsp/effects/MixedStage.h"

namespace juce::dsp
{

void AutoPan::prepare (double sampleRate)
{
    sine.prepare (sampleRate);
    amount.prepare (sampleRate);
}

void AutoPan::setParameters (const AutoPanParameters& p) noexcept
{
    sine.setRate (jlimit (0.01f, 20.0f, p.rate));
    amount.set (jlimit (0.0f, 1.0f, p.mix * 0.01f) * jlimit (0.0f, 1.0f, p.depth * 0.01f));
}

void AutoPan::process (float* left, float* right, int numSamples) noexcept
{
    if (amount.isZero())
        return;

    float side[maxPieceSize]; // -1 right quieter, 1 left quieter
    sine.fill (side, numSamples);
    const auto width = amount.advance (numSamples);

    for (int i = 0; i < numSamples; ++i)
    {
        const auto quieter = 0.5f * width.at (i) * side[i];
        left[i] *= jmin (1.0f, 1.0f - quieter);
        right[i] *= jmin (1.0f, 1.0f + quieter);
    }
}

} // namespace juce::dsp
