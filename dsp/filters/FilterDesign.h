#pragma once

#include "dsp/filters/Biquad.h"

namespace ASPiK
{

enum class AudioFilterAlgorithm : juce::uint32
{
    lowPass1Pole,
    lowPass1,
    highPass1,
    lowPass2,
    highPass2,
    bandPass2,
    bandStop2,
    butterworthLowPass2,
    butterworthHighPass2,
    butterworthBandPass2,
    butterworthBandStop2,
    resonantLowPass2,
    resonantLowPass2Flat,
    lowShelf,
    highShelf,
    peakNonConstantQ,
    peakConstantQ,
    linkwitzRileyLowPass2,
    linkwitzRileyHighPass2,
    allPass1,
    allPass2,
    resonatorA,
    resonatorB,
    matchedLowPass2A,
    matchedLowPass2B,
    matchedBandPass2A,
    matchedBandPass2B,
    impulseInvariantLowPass1,
    impulseInvariantLowPass2
};

struct AudioFilterSettings
{
    AudioFilterAlgorithm algorithm = AudioFilterAlgorithm::lowPass1;
    double frequency = 100.0; // Hz; the caller keeps it above 0 and below half the sample rate
    double q = 0.707;
    double gainDb = 0.0;      // shelves and peaks only

    bool operator== (const AudioFilterSettings& other) const noexcept
    {
        return algorithm == other.algorithm
            && juce::exactlyEqual (frequency, other.frequency)
            && juce::exactlyEqual (q, other.q)
            && juce::exactlyEqual (gainDb, other.gainDb);
    }
};

/** False for an unknown algorithm; result is then untouched. */
bool designFilter (const AudioFilterSettings& settings, double sampleRate, BiquadCoefficients& result) noexcept;

/** The highest frequency that a design stands at this rate. */
inline double limitToSampleRate (double frequency, double sampleRate) noexcept
{
    return juce::jmin (frequency, 0.49 * sampleRate);
}

} // namespace ASPiK
