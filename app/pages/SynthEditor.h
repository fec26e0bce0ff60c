#pragma once

#include "app/pages/StandInPage.h"
#include "model/ParameterConnectionManager.h"

class GUIDesigner;
class InstrumentParameters;

/** The list of synthesiser layers and their modules. */
class LayerBrowser final : public StandInPage
{
public:
    LayerBrowser() : StandInPage ("Layers") {}

    std::function<void (juce::String parameterID, juce::String layerId, juce::String moduleInstanceID)> onParameterSelected;
};

class SynthEditor final : public StandInPage
{
public:
    SynthEditor (InstrumentParameters& instrumentToEdit, GUIDesigner&) : StandInPage ("Synth Editor"), instrument (instrumentToEdit) {}

    void setConnectArmed (bool isArmed)                                              { connectArmed = isArmed; }
    void setWaitingForConnectionComponentID (const juce::String& newID)              { waitingComponentID = newID; }

    LayerBrowser layerBrowser;
    ParameterConnectionManager connectionManager;
    bool connectArmed = false;
    juce::String waitingComponentID;

private:
    InstrumentParameters& instrument;
};
