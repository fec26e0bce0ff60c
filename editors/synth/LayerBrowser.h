#pragma once

#include "editors/synth/LayerItem.h"
#include "widgets/themes/ThemeManager.h"

class SynthLayers;

/** The column of a preset's layers and their modules. Its rows edit the modules; adding and deleting is left to the owner,
    who sets all callbacks and may show the layers anew only after they have returned. */
class LayerBrowser final : public juce::Component,
                           private ThemeChangeListener
{
public:
    LayerBrowser();
    ~LayerBrowser() override;

    std::function<void (const juce::String& name)> onLayerAdded;
    std::function<void (int layerIndex)> onLayerDeleted;
    std::function<void (int layerIndex, const juce::String& moduleType)> onModuleAddedToLayer;
    std::function<void (int layerIndex, const juce::String& moduleId)> onModuleDeletedFromLayer;

    /** A row was pressed while armed and a control waits. That ends both. The layer's key is "layer_" and its index. */
    std::function<void (juce::String parameterID, juce::String layerKey, juce::String moduleId)> onParameterSelected;
    bool connectArmed = false;
    juce::String waitingComponentID;

    /** In place of those shown so far, all expanded. The list stays scrolled as it is, unless the user has just added a layer. */
    void showLayers (const SynthLayers&);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void addLayerFromState (const juce::String& name, const juce::ValueTree& layerNode);
    void updateLayout();
    void rowPressed (const juce::String& parameterID, int layerIndex, const juce::String& moduleId);
    void themeChanged() override;

    juce::Label title { {}, "Layers" };
    juce::TextButton addLayerButton { "+ Add Layer" };
    juce::Component content;
    juce::Viewport viewport;
    juce::OwnedArray<LayerItem> items;
    bool userAddsLayer = false;
};
