#include "dsp/visualeq/ParametricEQ.h"

#include "dsp/filters/FilterDesign.h"

#include <cmath>
#include <complex>

namespace Vantrel::DSP
{

namespace
{
    ASPiK::AudioFilterAlgorithm getAlgorithm (int type, float gain) noexcept
    {
        using Algorithm = ASPiK::AudioFilterAlgorithm;

        switch (type)
        {
            case bell:         return gain >= 0.0f ? Algorithm::peakConstantQ : Algorithm::peakNonConstantQ;
            case lowShelf:
            case tilt:         return Algorithm::lowShelf;
            case highShelf:    return Algorithm::highShelf;
            case lowPass:      return Algorithm::lowPass2;
            case highPass:     return Algorithm::highPass2;
            case notch:        return Algorithm::bandStop2;
            case bandPass:     return Algorithm::bandPass2;
            default:           return Algorithm::lowPass1;
        }
    }
}

bool EQBandParameters::operator== (const EQBandParameters& other) const noexcept
{
    using juce::exactlyEqual;
    return enabled == other.enabled
        && type == other.type
        && exactlyEqual (frequency, other.frequency)
        && exactlyEqual (gain, other.gain)
        && exactlyEqual (q, other.q);
}

void EQBand::updateFilter()
{
    ASPiK::designFilter ({ getAlgorithm (type, gain),
                           ASPiK::limitToSampleRate (frequency, sampleRate),
                           q > 0.0f ? q : 0.707,
                           gain },
                         sampleRate, design);
}

void EQBand::calculateCoefficients (double& b0, double& b1, double& b2, double& a0, double& a1, double& a2) const
{
    b0 = design.dry + design.wet * design.a0;
    b1 = design.dry * design.b1 + design.wet * design.a1;
    b2 = design.dry * design.b2 + design.wet * design.a2;
    a0 = 1.0;
    a1 = design.b1;
    a2 = design.b2;
}

int ParametricEQ::addBand (const EQBandParameters& parameters)
{
    EQBand band;
    static_cast<EQBandParameters&> (band) = parameters;
    band.sampleRate = sampleRate;
    band.updateFilter();
    bands.push_back (band);
    return (int) bands.size() - 1;
}

EQBandParameters ParametricEQ::getBandParameters (int index) const
{
    if (juce::isPositiveAndBelow (index, (int) bands.size()))
        return bands[(size_t) index];

    return {};
}

void ParametricEQ::getFrequencyResponse (float* magnitudesDb, const float* frequencies, int count) const
{
    if (count < 1)
        return;

    std::vector<std::complex<double>> response ((size_t) count, 1.0);

    for (const auto& band : bands)
    {
        if (! band.enabled)
            continue;

        double b0, b1, b2, a0, a1, a2;
        band.calculateCoefficients (b0, b1, b2, a0, a1, a2);

        for (size_t i = 0; i < response.size(); ++i)
        {
            const auto z = std::polar (1.0, -juce::MathConstants<double>::twoPi * frequencies[i] / band.sampleRate);
            response[i] *= (b0 + z * (b1 + z * b2)) / (a0 + z * (a1 + z * a2));
        }
    }

    for (size_t i = 0; i < response.size(); ++i)
        magnitudesDb[i] = (float) (20.0 * std::log10 (juce::jmax (std::abs (response[i]), 1.0e-10)));
}

} // namespace Vantrel::DSP
