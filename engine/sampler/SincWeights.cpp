#include "engine/sampler/SincWeights.h"

namespace
{
    /** Modified Bessel function of the first kind, order 0. */
    double bessel (double x)
    {
        double sum = 1.0, term = 1.0;

        for (int k = 1; k < 40; ++k)
        {
            term *= juce::square (0.5 * x / k);
            sum += term;
        }

        return sum;
    }

    double windowedSinc (double x, double cutoff)
    {
        // With this window the error stays below -64 dB up to a quarter of the sample rate
        constexpr double kaiserBeta = 6.0, halfLength = SincWeights::numTaps / 2;

        if (std::abs (x) >= halfLength)
            return 0.0;

        const auto angle = juce::MathConstants<double>::pi * x * cutoff;
        return (x == 0.0 ? 1.0 : std::sin (angle) / angle) * bessel (kaiserBeta * std::sqrt (1.0 - juce::square (x / halfLength)));
    }
}

SincWeights::SincWeights (double cutoff)
{
    for (int phase = 0; phase < numPhases; ++phase)
    {
        std::array<double, numTaps> weights;

        for (int tap = 0; tap < numTaps; ++tap)
            weights[(size_t) tap] = windowedSinc (tap - tapsBefore - (double) phase / numPhases, cutoff);

        const auto sum = std::accumulate (weights.begin(), weights.end(), 0.0);

        for (int tap = 0; tap < numTaps; ++tap)
            mono[phase][tap] = stereo[phase][2 * tap] = stereo[phase][2 * tap + 1] = (float) (weights[(size_t) tap] / sum);
    }
}

const SincWeights& SincWeights::forStep (double framesPerSample) noexcept
{
    static const SincWeights sets[] { SincWeights (1.0), SincWeights (1.0 / 1.26), SincWeights (1.0 / 1.5),
                                      SincWeights (0.5), SincWeights (0.25) };

    return sets[framesPerSample < 1.12 ? 0 : framesPerSample < 1.37 ? 1 : framesPerSample < 1.73 ? 2 : framesPerSample < 2.8 ? 3 : 4];
}
