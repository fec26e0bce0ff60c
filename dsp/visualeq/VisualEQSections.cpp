#include "dsp/visualeq/VisualEQSections.h"

namespace Vantrel::DSP
{

void VisualEQSections::BandFilters::prepare (double sampleRate) noexcept
{
    numUsed = 0;

    for (auto& filter : filters)
    {
        filter = {};
        filter.prepare (sampleRate);
    }
}

template <typename Bands, typename GetDesign>
void VisualEQSections::BandFilters::follow (const Bands& bands, bool sectionRuns, GetDesign&& getDesign) noexcept
{
    const auto numPlaying = sectionRuns ? juce::jmin (bands.size(), filters.size()) : 0;
    numUsed = juce::jmax (numUsed, numPlaying);

    for (size_t i = 0; i < numUsed; ++i)
    {
        if (const auto* design = i < numPlaying ? getDesign (bands[i]) : nullptr)
            filters[i].glideTo (*design);
        else
            filters[i].glideToTransparent();
    }
}

VisualEQSections::VisualEQSections()
    : staticBands { BandFilters (maxEQBands), BandFilters (10), BandFilters (15), BandFilters (31) },
      dynamicBands ((size_t) maxEQBands)
{
}

void VisualEQSections::prepare (double sampleRate) noexcept
{
    for (auto& filters : staticBands)
        filters.prepare (sampleRate);

    for (auto& band : dynamicBands)
    {
        band = {};
        band.setEnabled (false); // until a state asks for it
        band.prepare (sampleRate);
    }

    multiband = {};
    multiband.prepare (sampleRate);
    transient = {};
    transient.prepare (sampleRate);
    numDynamicBands = 0;
    startsAnew = true;
}

void VisualEQSections::reset() noexcept
{
    for (auto& filters : staticBands)
        for (auto& filter : filters)
            filter.reset();

    for (auto& band : dynamicBands)
        band.reset();

    multiband.reset();
    transient.reset();
    startsAnew = true;
}

void VisualEQSections::follow (const VisualEQProcessor& settings) noexcept
{
    enabled = settings.enabled;
    analysersActive = settings.analyserActive;

    const auto runs = [&] (VisualEQProcessor::Mode mode, bool active)
    {
        return enabled && active && (settings.processingMode == mode || settings.processingMode == VisualEQProcessor::allActive);
    };

    staticBands[0].follow (settings.parametricEQ.bands, runs (VisualEQProcessor::parametricOnly, settings.parametricActive),
                           [] (const EQBand& band) { return band.enabled ? &band.getFilterDesign() : nullptr; });

    const auto graphicRuns = runs (VisualEQProcessor::graphicOnly, settings.graphicActive);
    const auto& graphicBands = settings.graphicEQ.bands;

    for (size_t i = 1; i < staticBands.size(); ++i)
        staticBands[i].follow (graphicBands, graphicRuns && graphicBands.size() == staticBands[i].size(),
                               [] (const GraphicEQBand& band)
        {
            return std::abs (band.gain) >= 0.01f ? &band.getFilterDesign() : nullptr;
        });

    const auto numPlaying = runs (VisualEQProcessor::dynamicOnly, settings.dynamicActive)
                                ? juce::jmin (settings.dynamicEQ.size(), dynamicBands.size())
                                : 0;
    numDynamicBands = juce::jmax (numDynamicBands, numPlaying);

    for (size_t i = 0; i < numDynamicBands; ++i)
    {
        if (i < numPlaying)
            dynamicBands[i].setParameters (settings.dynamicEQ[i]);
        else if (dynamicBands[i].getParameters().enabled)
            dynamicBands[i].setEnabled (false);
    }

    multiband.setParameters (settings.multibandDynamics, runs (VisualEQProcessor::multibandOnly, settings.multibandActive));
    transient.setParameters (settings.transientShaper,
                             runs (VisualEQProcessor::transientOnly, settings.transientActive) && settings.transientShaper.enabled);

    if (! std::exchange (startsAnew, false))
        return;

    for (auto& filters : staticBands)
        for (auto& filter : filters)
            filter.finishGlide();

    for (auto& band : dynamicBands)
        band.finishGlides();

    multiband.finishGlides();
    transient.finishGlides();
}

bool VisualEQSections::isSounding() noexcept
{
    for (auto& filters : staticBands)
        if (std::any_of (filters.begin(), filters.end(), [] (auto& filter) { return ! filter.isTransparent(); }))
            return true;

    return multiband.isSounding()
        || transient.isSounding()
        || std::any_of (dynamicBands.begin(), dynamicBands.begin() + (int) numDynamicBands, [] (auto& band) { return band.isSounding(); });
}

void VisualEQSections::process (juce::AudioBuffer<float>& buffer) noexcept
{
    const auto numChannels = buffer.getNumChannels();

    if (numChannels > 0 && isSounding())
        ASPiK::processAsStereo (buffer.getArrayOfWritePointers(), numChannels, buffer.getNumSamples(),
                                [&] (ASPiK::StereoSample* samples, int numSamples)
        {
            processPiece (samples, numSamples, numChannels > 1);
        });
}

void VisualEQSections::processPiece (ASPiK::StereoSample* samples, int numSamples, bool isStereo) noexcept
{
    for (auto& filters : staticBands)
        for (auto& filter : filters)
            filter.process (samples, numSamples);

    if (! isStereo)
        return;

    for (size_t band = 0; band < numDynamicBands; ++band)
        for (int i = 0; i < numSamples && dynamicBands[band].isSounding(); ++i)
            dynamicBands[band].processSample (samples[i]);

    if (multiband.isSounding())
        multiband.process (samples, numSamples);

    for (int i = 0; i < numSamples && transient.isSounding(); ++i)
        transient.processSample (samples[i]);
}

} // namespace Vantrel::DSP
