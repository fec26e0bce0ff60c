#include "editors/synth/SynthEditor.h"

#include "model/IDs.h"

SynthEditor::SynthEditor (InstrumentParameters& instrumentToEdit) : instrument (instrumentToEdit)
{
    leftTabs.addPage ("Layers", layerBrowser);

    layerBrowser.onLayerAdded = [this] (const auto& name) { createNewLayer (name); };
    layerBrowser.onLayerDeleted = [this] (int layer) { deleteLayer (layer); };
    layerBrowser.onModuleAddedToLayer = [this] (int layer, const auto& type) { addModuleToLayer (layer, type); };
    layerBrowser.onModuleDeletedFromLayer = [this] (int layer, const auto& moduleId) { deleteModule (layer, moduleId); };

    instrument.addListener (this);
    followCurrentPreset();
    handleUpdateNowIfNeeded();
}

SynthEditor::~SynthEditor()
{
    instrument.removeListener (this);
    preset.removeListener (this);
}

SynthLayers& SynthEditor::readLayers()
{
    layers.read (preset);
    return layers;
}

void SynthEditor::followCurrentPreset()
{
    const auto* current = instrument.getCurrentPreset();
    const auto node = current != nullptr ? current->getNode() : juce::ValueTree();

    if (node == preset)
        return;

    preset.removeListener (this);
    preset = node;
    preset.addListener (this);
    requestLayerRefresh();
}

void SynthEditor::valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier& property)
{
    if (property == IDs::layerName)
        requestLayerRefresh();
}

void SynthEditor::childChanged (const juce::ValueTree& child)
{
    if (child.hasType (IDs::LAYER) || isSynthModule (child))
        requestLayerRefresh();
}
