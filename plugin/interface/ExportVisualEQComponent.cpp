#include "plugin/interface/ExportVisualEQComponent.h"

#include "model/visualeq/VisualEQIDs.h"
#include "model/visualeq/VisualEQState.h"

using namespace Vantrel;

namespace
{
    float limit (float value, float lowest, float highest, float insteadOfNone)
    {
        return std::isfinite (value) ? juce::jlimit (lowest, highest, value) : insteadOfNone;
    }

    /** Files and mouse positions can say anything. */
    DSP::EQBandParameters sanitise (DSP::EQBandParameters band)
    {
        band.type = juce::jlimit ((int) DSP::bell, (int) DSP::tilt, band.type);
        band.frequency = limit (band.frequency, 20.0f, 20000.0f, 1000.0f);
        band.gain = limit (band.gain, -24.0f, 24.0f, 0.0f);
        band.q = limit (band.q, 0.1f, 20.0f, 1.0f);
        return band;
    }
}

ExportVisualEQComponent::ExportVisualEQComponent (ExportedPluginProcessor& plugin, const juce::ValueTree& controlNode)
    : processor (plugin), node (controlNode)
{
    parametricEQ = &shownBands;
    graphicEQ = &shownSliders;
    onBandChanged = [this] (int index, const DSP::EQBandParameters& band) { pushBandToProcessor (index, band, false); };
    onAddBand = [this] (juce::Point<float> frequencyAndGain) { addBand (frequencyAndGain); };
    refreshFromProcessorState();
    stopTimer(); // without spectra nothing moves by itself
}

void ExportVisualEQComponent::refreshFromProcessorState()
{
    lastVisualEQGeneration = processor.stateRevision;

    const auto preset = processor.getCurrentPresetState();
    const auto copy = preset.isValid() ? preset.createCopy() : juce::ValueTree ("PRESET");
    const auto state = VisualEQLinking::ensureState (copy); // completes it

    shownBands.bands.clear();
    shownBands.sampleRate = processor.getSampleRate() > 0.0 ? processor.getSampleRate() : 44100.0; // a host may not have told it yet

    for (const auto& band : DSP::ParametricEQParameters::fromValueTree (state.getChildWithName (VisualEQIDs::parametricEQ)).bands)
        shownBands.addBand (sanitise (band));

    const auto graphic = DSP::GraphicEQParameters::fromValueTree (state.getChildWithName (VisualEQIDs::graphicEQ));
    shownSliders.initializeLayout (graphic.preset);

    for (size_t i = 0; i < juce::jmin (graphic.gains.size(), shownSliders.bands.size()); ++i)
        shownSliders.bands[i].gain = limit (graphic.gains[i], -12.0f, 12.0f, 0.0f);

    // the control's own options come before the preset's
    GUI::VisualEQOptions look;
    look.takeFrom (state.getChildWithName (VisualEQIDs::visualOptions));
    look.takeFrom (state);
    look.takeFrom (node);

    if (look != getOptions())
        setOptions (look);

    sourcesChanged();
}

void ExportVisualEQComponent::addBand (juce::Point<float> frequencyAndGain)
{
    if ((int) shownBands.bands.size() >= DSP::maxEQBands)
        return;

    const auto band = sanitise ({ true, DSP::bell, frequencyAndGain.x, frequencyAndGain.y, 1.0f });
    const auto index = shownBands.addBand (band);
    sourcesChanged();
    pushBandToProcessor (index, band, true);
}

void ExportVisualEQComponent::pushBandToProcessor (int index, const DSP::EQBandParameters& changed, bool allProperties)
{
    const auto band = sanitise (changed);
    const auto send = [&] (const char* property, float value)
    {
        processor.setParameterValue ("veq:band:" + juce::String (index) + ":" + property, juce::jlimit (0.0f, 1.0f, value));
    };

    if (allProperties)
    {
        send ("enabled", band.enabled ? 1.0f : 0.0f);
        send ("type", (float) band.type / (float) DSP::tilt);
        send ("q", std::log (band.q / 0.1f) / std::log (200.0f));
    }

    send ("frequency", std::log (band.frequency / 20.0f) / std::log (1000.0f));
    send ("gain", (band.gain + 24.0f) / 48.0f);
}
