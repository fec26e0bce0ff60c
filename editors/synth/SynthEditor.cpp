#include "editors/synth/SynthEditor.h"

SynthEditor::SynthEditor (InstrumentParameters& instrumentToEdit, GUIDesigner&) : instrument (instrumentToEdit)
{
    leftTabs.addPage ("Layers", layerBrowser);
}

SynthLayers& SynthEditor::readLayers()
{
    auto* preset = instrument.getCurrentPreset();
    layers.read (preset != nullptr ? preset->getPresetState() : juce::ValueTree());
    return layers;
}
