#include "dsp/visualeq/VisualEQProcessor.h"

#include "model/FiniteValue.h"
#include "model/visualeq/VisualEQIDs.h"
#include "model/visualeq/VisualEQState.h"

namespace Vantrel::DSP
{

namespace
{
    namespace IDs = VisualEQIDs;

    /** The first of two properties that the node has. */
    juce::var getEither (const juce::ValueTree& node, const juce::Identifier& first, const juce::Identifier& second,
                         const juce::var& defaultValue)
    {
        return node.getProperty (first, node.getProperty (second, defaultValue));
    }

    float getLimited (const juce::ValueTree& node, const juce::Identifier& property, float defaultValue, float lowest, float highest)
    {
        return juce::jlimit (lowest, highest, getFiniteValue (node, property, defaultValue));
    }

    float limit (float value, float lowest, float highest, float defaultValue) noexcept
    {
        return std::isfinite (value) ? juce::jlimit (lowest, highest, value) : defaultValue;
    }

    ParametricEQ createParametricEQ (const juce::ValueTree& node, double sampleRate)
    {
        ParametricEQ eq;
        eq.sampleRate = sampleRate;

        for (auto band : ParametricEQParameters::fromValueTree (node).bands)
        {
            band.frequency = limit (band.frequency, 20.0f, 20000.0f, 1000.0f);
            band.gain = limit (band.gain, -60.0f, 60.0f, 0.0f);
            band.q = limit (band.q, 0.1f, 20.0f, 1.0f);
            eq.addBand (band);
        }

        if (eq.bands.empty())
        {
            eq.addBand ({ true, lowShelf, 80.0f, 0.0f, 0.7f });
            eq.addBand ({ true, bell, 250.0f, 0.0f, 1.0f });
            eq.addBand ({ true, bell, 1000.0f, 0.0f, 1.0f });
            eq.addBand ({ true, bell, 4000.0f, 0.0f, 1.0f });
            eq.addBand ({ true, highShelf, 12000.0f, 0.0f, 0.7f });
        }

        return eq;
    }

    GraphicEQ createGraphicEQ (const GraphicEQParameters& parameters, double sampleRate)
    {
        GraphicEQ eq;
        eq.sampleRate = sampleRate;
        eq.initializeLayout (parameters.preset);

        for (size_t i = 0; i < juce::jmin (eq.bands.size(), parameters.gains.size()); ++i)
        {
            eq.bands[i].gain = limit (parameters.gains[i], -12.0f, 12.0f, 0.0f);
            eq.bands[i].updateFilter();
        }

        return eq;
    }

    std::vector<DynamicEQBandParameters> readDynamicEQ (const juce::ValueTree& node)
    {
        std::vector<DynamicEQBandParameters> bands;

        for (const auto& child : node)
        {
            if (! child.hasType (IDs::band) || (int) bands.size() == maxEQBands)
                continue;

            DynamicEQBandParameters band;
            band.enabled = getEither (child, IDs::bandEnabled, IDs::enabled, true);
            band.frequency = getLimited (child, IDs::frequency, 1000.0f, 20.0f, 20000.0f);
            band.q = getLimited (child, IDs::q, 1.0f, 0.1f, 20.0f);
            band.threshold = getLimited (child, IDs::threshold, -20.0f, -80.0f, 12.0f);
            band.ratio = getLimited (child, IDs::ratio, 4.0f, 1.0f, 40.0f);
            band.attack = getLimited (child, IDs::attack, 10.0f, 0.01f, 2000.0f);
            band.release = getLimited (child, IDs::release, 100.0f, 1.0f, 5000.0f);
            band.maxGain = std::abs (getLimited (child, IDs::maxGain, 12.0f, -60.0f, 60.0f));
            band.mode = child.getProperty (IDs::mode, 0);
            bands.push_back (band);
        }

        return bands;
    }

    /** What the node doesn't name stays as it is. */
    void readMultiband (const juce::ValueTree& node, MultibandParameters& result)
    {
        if (! node.isValid())
        {
            result.numBands = 1;
            return;
        }

        result.numBands = juce::jlimit (1, 4, (int) node.getProperty (IDs::numBands, 3));
        size_t crossover = 0, band = 0;

        for (const auto& child : node)
        {
            if (VisualEQLinking::detail::isCrossover (child))
            {
                if (crossover < result.crossoverFrequencies.size())
                    result.crossoverFrequencies[crossover] = getLimited (child, IDs::crossoverFreq, 1000.0f, 20.0f, 20000.0f);

                ++crossover;
            }
            else if (child.hasType (IDs::band) && band < result.bands.size())
            {
                auto& settings = result.bands[band++];
                settings.enabled = getEither (child, IDs::bandEnabled, IDs::enabled, true);
                settings.solo = child.getProperty (IDs::solo, false);
                settings.mute = child.getProperty (IDs::mute, false);
                settings.threshold = child.getProperty (IDs::threshold, -20.0f);
                settings.ratio = child.getProperty (IDs::ratio, 4.0f);
                settings.attack = child.getProperty (IDs::attack, 10.0f);
                settings.release = child.getProperty (IDs::release, 100.0f);
                settings.knee = child.getProperty (IDs::knee, 6.0f);
                settings.makeupGain = child.getProperty (IDs::makeupGain, 0.0f);
                settings.autoMakeup = child.getProperty (IDs::autoMakeup, false);
            }
        }
    }

    TransientShaperParameters readTransientShaper (const juce::ValueTree& node)
    {
        TransientShaperParameters parameters;
        parameters.enabled = node.isValid() && (bool) node.getProperty (IDs::enabled, true);
        parameters.attackAmount = node.getProperty (IDs::attackAmount, 0.0f);
        parameters.sustainAmount = node.getProperty (IDs::sustainAmount, 0.0f);
        parameters.attackTime = node.getProperty (IDs::attackTime, 5.0f);
        parameters.releaseTime = node.getProperty (IDs::releaseTime, 50.0f);
        parameters.outputGain = node.getProperty (IDs::outputGain, 0.0f);
        return parameters;
    }

    bool changesSound (const TransientShaperParameters& p) noexcept
    {
        return p.enabled && (std::abs (p.attackAmount) > 0.01f || std::abs (p.sustainAmount) > 0.01f || std::abs (p.outputGain) > 0.01f);
    }

    /** Whether any spectrum is asked for; a state without such a node shows them. */
    bool wantsAnalysers (const juce::ValueTree& options)
    {
        return ! options.isValid()
            || (bool) options.getProperty (IDs::showSpectrum, true)
            || (bool) options.getProperty (IDs::showPreEQ, false)
            || (bool) options.getProperty (IDs::showPostEQ, true);
    }
}

ParametricEQParameters ParametricEQParameters::fromValueTree (const juce::ValueTree& node)
{
    ParametricEQParameters parameters;

    for (const auto& child : node)
    {
        if (! child.hasType (IDs::band) || (int) parameters.bands.size() == maxEQBands)
            continue;

        EQBandParameters band;
        band.enabled = getEither (child, IDs::enabled, IDs::bandEnabled, true);
        band.type = getEither (child, IDs::type, IDs::bandType, 0);
        band.frequency = child.getProperty (IDs::frequency, 1000.0f);
        band.gain = child.getProperty (IDs::gain, 0.0f);
        band.q = child.getProperty (IDs::q, 1.0f);
        parameters.bands.push_back (band);
    }

    return parameters;
}

GraphicEQParameters GraphicEQParameters::fromValueTree (const juce::ValueTree& node)
{
    using VisualEQLinking::detail::getGraphicGainID;
    using VisualEQLinking::detail::numGraphicGains;

    GraphicEQParameters parameters;
    parameters.preset = node.getProperty (IDs::preset, 0);

    if (! node.hasProperty (getGraphicGainID (0)))
        for (const auto& entry : juce::StringArray::fromTokens (node[IDs::gains].toString(), ",", {}))
            if (entry.isNotEmpty())
                parameters.gains.push_back (entry.getFloatValue());

    for (int i = 0; i < numGraphicGains; ++i)
    {
        if (const auto* gain = node.getPropertyPointer (getGraphicGainID (i)))
        {
            parameters.gains.resize (juce::jmax (parameters.gains.size(), (size_t) i + 1)); // those never written are at 0 dB
            parameters.gains[(size_t) i] = *gain;
        }
    }

    return parameters;
}

void VisualEQProcessor::loadState (const juce::ValueTree& state, std::optional<bool> isSwitchedOn)
{
    const auto graphicParameters = GraphicEQParameters::fromValueTree (state.getChildWithName (IDs::graphicEQ));
    const auto multibandNode = state.getChildWithName (IDs::multibandDynamics);

    auto newDynamicEQ = readDynamicEQ (state.getChildWithName (IDs::dynamicEQ));
    auto newMultiband = multibandDynamics;
    readMultiband (multibandNode, newMultiband);
    const auto newTransient = readTransientShaper (state.getChildWithName (IDs::transientShaper));
    const auto displayMode = (int) state.getProperty (IDs::displayMode, 0);
    const auto showsSpectrum = wantsAnalysers (state.getChildWithName (IDs::visualOptions));
    const auto isOn = isSwitchedOn.value_or ((bool) state.getProperty (IDs::enabled, true));

    // Held while the bands are designed, too: a host may change the rate from another thread.
    const juce::SpinLock::ScopedLockType holder (lock);

    enabled = isOn;
    analyserActive = showsSpectrum;
    parametricEQ.bands = createParametricEQ (state.getChildWithName (IDs::parametricEQ), parametricEQ.sampleRate).bands;
    graphicEQ.bands = createGraphicEQ (graphicParameters, graphicEQ.sampleRate).bands;
    dynamicEQ = std::move (newDynamicEQ);
    multibandDynamics = newMultiband;
    transientShaper = newTransient;

    parametricActive = ! parametricEQ.bands.empty();
    graphicActive = ! graphicParameters.gains.empty() && ! graphicEQ.bands.empty();
    dynamicActive = ! dynamicEQ.empty();
    multibandActive = multibandDynamics.numBands >= 2 && multibandNode.isValid();
    transientActive = changesSound (transientShaper);

    const auto plainDisplay = displayMode == parametricOnly || displayMode == graphicOnly;
    processingMode = plainDisplay && ! (dynamicActive || multibandActive || transientActive) ? displayMode : (int) allActive;
}

} // namespace Vantrel::DSP
