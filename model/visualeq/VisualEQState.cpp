#include "model/visualeq/VisualEQState.h"

#include "model/IDs.h"
#include "model/visualeq/VisualEQIDs.h"
#include "services/AutomaticChange.h"

namespace Vantrel::VisualEQLinking
{

namespace
{
    /** Built once: controls that follow their setting complete the state many times a second. */
    using Defaults = std::vector<std::pair<juce::Identifier, juce::var>>;

    void setMissing (juce::ValueTree node, const Defaults& defaults)
    {
        for (const auto& [property, value] : defaults)
            if (! node.hasProperty (property))
                node.setProperty (property, value, nullptr);
    }

    void completeParametricEQ (const juce::ValueTree& node)
    {
        const auto createBand = [] (int type, double frequency)
        {
            return Defaults { { VisualEQIDs::enabled, true },
                              { VisualEQIDs::bandEnabled, true },
                              { VisualEQIDs::type, type },
                              { VisualEQIDs::bandType, type },
                              { VisualEQIDs::frequency, frequency },
                              { VisualEQIDs::gain, 0.0 },
                              { VisualEQIDs::q, 0.7 } };
        };

        static const std::array bands { createBand (1, 80.0), createBand (0, 250.0), createBand (0, 1000.0),
                                        createBand (0, 4000.0), createBand (2, 12000.0) };

        for (size_t i = 0; i < bands.size(); ++i)
            setMissing (detail::ensureBand (node, (int) i), bands[i]);
    }

    void completeGraphicEQ (juce::ValueTree node)
    {
        static const Defaults defaults { { VisualEQIDs::preset, 0 } };
        setMissing (node, defaults);

        for (int i = 0; i < 10; ++i)
            if (const auto& gain = detail::getGraphicGainID (i); ! node.hasProperty (gain))
                node.setProperty (gain, 0.0, nullptr);

        if (! node.hasProperty (VisualEQIDs::gains))
            detail::updateGraphicGainsString (node);
    }

    void completeDynamicBand (const juce::ValueTree& band)
    {
        static const Defaults defaults { { VisualEQIDs::enabled, false },
                                         { VisualEQIDs::bandEnabled, false },
                                         { VisualEQIDs::frequency, 3000.0 },
                                         { VisualEQIDs::q, 2.0 },
                                         { VisualEQIDs::threshold, -20.0 },
                                         { VisualEQIDs::ratio, 4.0 },
                                         { VisualEQIDs::attack, 10.0 },
                                         { VisualEQIDs::release, 120.0 },
                                         { VisualEQIDs::maxGain, 6.0 },
                                         { VisualEQIDs::mode, 0 } };
        setMissing (band, defaults);
    }

    void completeMultibandDynamics (juce::ValueTree node)
    {
        // One band means off: a new preset must not compress.
        static const Defaults defaults { { VisualEQIDs::numBands, 1 } };
        static const Defaults bandDefaults { { VisualEQIDs::enabled, true },
                                             { VisualEQIDs::bandEnabled, true },
                                             { VisualEQIDs::threshold, -20.0 },
                                             { VisualEQIDs::ratio, 2.0 },
                                             { VisualEQIDs::attack, 10.0 },
                                             { VisualEQIDs::release, 100.0 },
                                             { VisualEQIDs::knee, 6.0 },
                                             { VisualEQIDs::makeupGain, 0.0 },
                                             { VisualEQIDs::autoMakeup, false } };
        setMissing (node, defaults);

        while (node.getNumChildren() < 7)
            node.appendChild (juce::ValueTree (node.getNumChildren() < 3 ? VisualEQIDs::crossover : VisualEQIDs::band), nullptr);

        int numCrossovers = 0;

        for (auto child : node)
        {
            if (detail::isCrossover (child))
            {
                constexpr std::array frequencies { 200.0, 2000.0, 8000.0 };
                const auto frequency = frequencies[(size_t) juce::jmin (numCrossovers++, 2)];

                if (! child.hasProperty (VisualEQIDs::crossoverFreq))
                    child.setProperty (VisualEQIDs::crossoverFreq, frequency, nullptr);
            }
            else if (child.hasType (VisualEQIDs::band))
            {
                setMissing (child, bandDefaults);
            }
        }
    }
}

juce::ValueTree ensureState (juce::ValueTree preset)
{
    static const Defaults presetDefaults { { IDs::visualEQEnabled, true } };
    static const Defaults displayDefaults { { VisualEQIDs::enabled, true },
                                            { VisualEQIDs::displayMode, 2 },
                                            { VisualEQIDs::useOpenGL, true },
                                            { VisualEQIDs::showSpectrum, true },
                                            { VisualEQIDs::showPreEQ, false },
                                            { VisualEQIDs::showPostEQ, true },
                                            { VisualEQIDs::showSpectrogram, false },
                                            { VisualEQIDs::spectrumOpacity, 0.5 },
                                            { VisualEQIDs::enableGlow, true },
                                            { VisualEQIDs::glowIntensity, 0.6 } };
    static const Defaults transientDefaults { { VisualEQIDs::enabled, false },
                                              { VisualEQIDs::attackAmount, 0.0 },
                                              { VisualEQIDs::sustainAmount, 0.0 },
                                              { VisualEQIDs::attackTime, 5.0 },
                                              { VisualEQIDs::releaseTime, 50.0 },
                                              { VisualEQIDs::outputGain, 0.0 } };

    const AutomaticChange completing;
    const auto state = detail::ensureChild (preset, IDs::visualEQState);
    setMissing (preset, presetDefaults);
    setMissing (state, displayDefaults);
    completeParametricEQ (detail::ensureChild (state, VisualEQIDs::parametricEQ));
    completeGraphicEQ (detail::ensureChild (state, VisualEQIDs::graphicEQ));
    completeDynamicBand (detail::ensureBand (detail::ensureChild (state, VisualEQIDs::dynamicEQ), 0));
    completeMultibandDynamics (detail::ensureChild (state, VisualEQIDs::multibandDynamics));
    setMissing (detail::ensureChild (state, VisualEQIDs::transientShaper), transientDefaults);
    return state;
}

juce::ValueTree detail::ensureChild (juce::ValueTree parent, const juce::Identifier& type)
{
    return parent.getOrCreateChildWithName (type, nullptr);
}

juce::ValueTree detail::ensureBand (juce::ValueTree parent, int index)
{
    if (index > highestBandIndex)
        return {};

    index = juce::jmax (0, index);

    while (parent.getNumChildren() <= index)
        parent.appendChild (juce::ValueTree (VisualEQIDs::band), nullptr);

    if (const auto child = parent.getChild (index); child.hasType (VisualEQIDs::band))
        return child;

    const juce::ValueTree band (VisualEQIDs::band);
    parent.addChild (band, index, nullptr);
    return band;
}

juce::ValueTree detail::ensureDynamicBand (juce::ValueTree parent, int index)
{
    const auto numBefore = parent.getNumChildren();
    const auto band = ensureBand (parent, index);

    for (int i = numBefore; i < parent.getNumChildren(); ++i)
        completeDynamicBand (parent.getChild (i));

    return band;
}

bool detail::isCrossover (const juce::ValueTree& node)
{
    static const juce::Identifier otherSpelling ("Crossover");
    return node.hasType (VisualEQIDs::crossover) || node.hasType (otherSpelling);
}

const juce::Identifier& detail::getGraphicGainID (int band)
{
    static const auto names = []
    {
        std::array<juce::Identifier, (size_t) numGraphicGains> result;

        for (int i = 0; i < numGraphicGains; ++i)
            result[(size_t) i] = "gain" + juce::String (i);

        return result;
    }();

    return names[(size_t) band];
}

juce::String detail::gainsToString (const juce::ValueTree& graphicEQ)
{
    juce::StringArray gains;

    for (int i = 0; i < numGraphicGains && graphicEQ.hasProperty (getGraphicGainID (i)); ++i)
        gains.add (juce::String ((double) graphicEQ[getGraphicGainID (i)], 2));

    return gains.joinIntoString (",");
}

void detail::updateGraphicGainsString (juce::ValueTree graphicEQ)
{
    graphicEQ.setProperty (VisualEQIDs::gains, gainsToString (graphicEQ), nullptr);
}

} // namespace Vantrel::VisualEQLinking
