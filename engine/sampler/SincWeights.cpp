#include "engine/sampler/SincWeights.h"

namespace
{
    /** Modified Bessel function of the first kind, order 0. */
    double bessel (double x)
    {
        double sum = 1.0, term = 1.0;

        for (int k = 1; term > 1.0e-10; ++k)
        {
            term *= juce::square (0.5 * x / k);
            sum += term;
        }

        return sum;
    }

    double windowedSinc (double x, double cutoff, double halfLength)
    {
        // With this window the error of 8 taps stays below -64 dB up to a quarter of the sample rate
        constexpr double kaiserBeta = 6.0;

        if (std::abs (x) >= halfLength)
            return 0.0;

        const auto angle = juce::MathConstants<double>::pi * x * cutoff;
        return (x == 0.0 ? 1.0 : std::sin (angle) / angle) * bessel (kaiserBeta * std::sqrt (1.0 - juce::square (x / halfLength)));
    }
}

/** The cutoff is a share of half the sound's own rate. A long set leaves only slow waves, for which fewer phases do. */
SincWeights::SincWeights (double highestStep, int taps, double cutoff)
    : numTaps (taps), tapsBefore (taps / 2 - 1), phaseBits (finestPhaseBits - (taps > 32 ? 2 : taps > 16 ? 1 : 0)), upToStep (highestStep)
{
    const auto numPhases = 1 << phaseBits;
    weights.reserve ((size_t) (numPhases * numTaps));

    for (int phase = 0; phase < numPhases; ++phase)
    {
        std::array<double, mostTaps> ofPhase {};

        for (int tap = 0; tap < numTaps; ++tap)
            ofPhase[(size_t) tap] = windowedSinc (tap - tapsBefore - (double) phase / numPhases, cutoff, 0.5 * numTaps);

        const auto sum = std::accumulate (ofPhase.begin(), ofPhase.end(), 0.0);

        for (int tap = 0; tap < numTaps; ++tap)
            weights.push_back ((float) (ofPhase[(size_t) tap] / sum));
    }
}

/** What would land above 1.2 times half the output's rate is 60 dB down; the window needs 4 / taps to fall that far. */
SincWeights::SincWeights (double highestStep, int taps) : SincWeights (highestStep, taps, 1.2 / highestStep - 4.0 / taps) {}

const SincWeights& SincWeights::forStep (double framesPerSample) noexcept
{
    static const SincWeights sets[] { { 1.12, 8, 1.0 }, { 1.4, 8, 1.0 / 1.26 }, { 1.6, 12 }, { 1.85, 16 }, { 2.15, 20 }, { 2.55, 24 },
                                      { 3.05, 28 }, { 3.6, 32 }, { 4.1, 36 }, { 5.1, 48 }, { 6.4, 60 }, { 8.2, mostTaps } };

    return *std::find_if (std::begin (sets), std::end (sets) - 1, [=] (const auto& set) { return framesPerSample < set.upToStep; });
}
