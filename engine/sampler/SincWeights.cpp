#include "engine/sampler/SincWeights.h"

namespace
{
    /** Modified Bessel function of the first kind, order 0. */
    double bessel (double x)
    {
        double sum = 1.0, term = 1.0;

        for (int k = 1; term > 1.0e-8; ++k)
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

/** The cutoff is a share of half the sound's own rate. A low one leaves only slow waves, for which fewer phases do. */
SincWeights::SincWeights (double highestStep, int taps, double cutoff)
    : numTaps (taps),
      tapsBefore (taps / 2 - 1),
      phaseBits (finestPhaseBits - (cutoff < 0.25 ? 2 : cutoff < 0.51 ? 1 : 0)),
      upToStep (highestStep)
{
    const auto numPhases = 1 << phaseBits;
    weights.resize ((size_t) (numPhases * numTaps));

    for (int phase = 0; phase <= numPhases / 2; ++phase)
    {
        std::array<double, mostTaps> ofPhase {};

        for (int tap = 0; tap < numTaps; ++tap)
            ofPhase[(size_t) tap] = windowedSinc (tap - tapsBefore - (double) phase / numPhases, cutoff, 0.5 * numTaps);

        const auto sum = std::accumulate (ofPhase.begin(), ofPhase.end(), 0.0);
        const auto first = weights.begin() + phase * numTaps;
        std::transform (ofPhase.begin(), ofPhase.begin() + numTaps, first, [sum] (double weight) { return (float) (weight / sum); });

        if (phase > 0) // the same seen from the next frame
            std::reverse_copy (first, first + numTaps, weights.begin() + (numPhases - phase) * numTaps);
    }
}

std::vector<SincWeights> SincWeights::createSets()
{
    // Played lower, a sound keeps all of its treble. Far down its images are heard as well, unless it ends sharply
    std::vector<SincWeights> sets { { 0.75, 32, 1.02 }, { 1.0, 12, 1.0 } };

    // A set for each semitone up to the third octave, so that neighbouring keys sound alike. With an output of 48 kHz a tone
    // of 15 kHz is at most 1.3 dB down, and what would fold back to below 18 kHz is 60 dB down
    for (int semitone = 1; semitone <= 36; ++semitone)
    {
        const auto highestStep = 1.001 * std::exp2 (semitone / 12.0);
        const auto taps = 4 * (int) std::ceil (9.5 * highestStep / 4.0);
        sets.push_back ({ highestStep, taps, 1.25 / highestStep - 3.84 / taps });
    }

    return sets;
}

const SincWeights& SincWeights::forStep (double framesPerSample) noexcept
{
    static const SincWeights forRoot { 1.0, 8, 1.0 }; // every sample lies alike between its frames: nothing can fold back
    static const auto sets = createSets();

    if (juce::exactlyEqual (framesPerSample, 1.0))
        return forRoot;

    return *std::find_if (sets.begin(), sets.end() - 1, [=] (const auto& set) { return framesPerSample < set.upToStep; });
}
