#pragma once

#include "model/instrument/InstrumentParameters.h"
#include "model/instrument/SynthModules.h"
#include "model/links/ParameterConnectionManager.h"
#include "widgets/StandInPanel.h"
#include "widgets/themes/DarkTabs.h"

class GUIDesigner;

/** The list of synthesiser layers and their modules. */
class LayerBrowser final : public StandInPanel
{
public:
    LayerBrowser() : StandInPanel ("Layers") {}

    std::function<void (juce::String parameterID, juce::String layerId, juce::String moduleInstanceID)> onParameterSelected;
};

/** What the synthesiser's page adds to the designer: the left panel shows its tabs. */
class SynthEditor final : public juce::Component
{
public:
    SynthEditor (InstrumentParameters&, GUIDesigner&);

    void createNewLayer (const juce::String& name)                              { readLayers().createLayer (name); }
    void deleteLayer (int layerIndex)                                           { readLayers().deleteLayer (layerIndex); }
    void addModuleToLayer (int layerIndex, const juce::String& type)            { readLayers().addModule (layerIndex, type); }
    void deleteModule (int layerIndex, const juce::String& moduleId)            { readLayers().deleteModule (layerIndex, moduleId); }

    void setConnectArmed (bool isArmed)                                         { connectArmed = isArmed; }
    void setWaitingForConnectionComponentID (const juce::String& newID)         { waitingComponentID = newID; }

    LayerBrowser layerBrowser;
    DarkTabs leftTabs { 28, 0.5 };
    ParameterConnectionManager connectionManager;

private:
    /** Those of the preset that is current now. */
    SynthLayers& readLayers();

    InstrumentParameters& instrument;
    SynthLayers layers;
    bool connectArmed = false;
    juce::String waitingComponentID;
};
