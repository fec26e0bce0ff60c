#include "plugin/effects/LinkedCompressor.h"

#include "dsp/effects/FastMath.h"
#include "dsp/effects/MixedStage.h"

constexpr float dbPerOctave = 6.0205999f; // of level: a factor of 2

void LinkedCompressor::prepare (double newSampleRate)
{
    sampleRate = newSampleRate;

    for (auto* value : { &threshold, &slope, &makeup })
        value->prepare (sampleRate);

    reset (0);
}

void LinkedCompressor::setParameters (const CompressorParameters& p, bool atOnce) noexcept
{
    const auto keepPerSample = [this] (float ms) { return ms > 0.0f ? (float) std::exp (-1000.0 / (ms * sampleRate)) : 0.0f; };
    attack = keepPerSample (p.attack);
    release = keepPerSample (p.release);

    threshold.set (p.threshold, atOnce);
    slope.set (1.0f - 1.0f / juce::jmax (1.0f, p.ratio), atOnce);
    makeup.set (juce::jlimit (-60.0f, 60.0f, p.makeup), atOnce);
}

void LinkedCompressor::process (float* left, float* right, int numSamples) noexcept
{
    using namespace juce::dsp;

    float levels[maxPieceSize];

    for (int i = 0; i < numSamples; ++i)
        levels[i] = dbPerOctave * fastLog2 (juce::jmax (std::abs (left[i]), std::abs (right[i])) + 0.0001f);

    auto l = level; // in a register while the loop runs

    for (int i = 0; i < numSamples; ++i)
    {
        const auto keep = levels[i] > l ? attack : release;
        l = levels[i] + keep * (l - levels[i]);
        levels[i] = l;
    }

    level = l;

    const auto t = threshold.advance (numSamples), s = slope.advance (numSamples), m = makeup.advance (numSamples);

    for (int i = 0; i < numSamples; ++i)
    {
        const auto taken = s.at (i) * juce::jmax (0.0f, levels[i] - t.at (i));
        const auto gain = fastExp2 ((m.at (i) - taken) * (1.0f / dbPerOctave));
        left[i] *= gain;
        right[i] *= gain;
    }
}
