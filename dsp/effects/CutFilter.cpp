#include "dsp/effects/CutFilter.h"

#include "dsp/filters/FilterDesign.h"

namespace juce::dsp
{

enum { none, lowPass, highPass };

void CutFilter::prepare (double newSampleRate)
{
    sampleRate = newSampleRate;
    cutoffOctave.prepare (sampleRate);
    needsDesign = isFresh = true;

    for (auto& section : sections)
        section.prepare (sampleRate);
}

void CutFilter::setParameters (const FilterParameters& p) noexcept
{
    cutoffOctave.set (std::log2 (jlimit (20.0f, 20000.0f, p.cutoff)), parameters.type == none);
    needsDesign = needsDesign || p.type != parameters.type || p.slope != parameters.slope;
    parameters = p;
}

void CutFilter::designSections() noexcept
{
    const auto isOn = parameters.type == lowPass || parameters.type == highPass;
    const auto numSections = isOn ? jlimit (0, 3, parameters.slope) + 1 : 0;

    ASPiK::AudioFilterSettings settings;
    settings.algorithm = parameters.type == highPass ? ASPiK::AudioFilterAlgorithm::highPass2 : ASPiK::AudioFilterAlgorithm::lowPass2;
    settings.frequency = ASPiK::limitToSampleRate (std::exp2 (cutoffOctave.get()), sampleRate);

    for (int i = 0; i < (int) sections.size(); ++i)
    {
        auto& section = sections[(size_t) i];

        if (i < numSections)
        {
            settings.q = 0.5 / std::cos ((2.0 * i + 1.0) * MathConstants<double>::pi / (4.0 * numSections));
            ASPiK::BiquadCoefficients design;

            if (ASPiK::designFilter (settings, sampleRate, design))
                section.glideTo (design);
        }
        else
        {
            section.glideToTransparent();
        }

        if (isFresh)
            section.finishGlide();
    }

    isFresh = false;
}

void CutFilter::process (float* left, float* right, int numSamples) noexcept
{
    if (cutoffOctave.isMoving() || needsDesign)
    {
        needsDesign = false;
        cutoffOctave.advance (numSamples);
        designSections();
    }

    float* const channels[] { left, right };

    for (auto& section : sections)
        section.process (channels, 2, numSamples);
}

} // namespace juce::dsp
