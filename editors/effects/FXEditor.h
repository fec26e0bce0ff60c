#pragma once

#include "model/links/ParameterConnectionManager.h"
#include "widgets/StandInPage.h"

class GUIDesigner;
class InstrumentParameters;

class FXEditor final : public StandInPage
{
public:
    FXEditor (InstrumentParameters&, GUIDesigner&) : StandInPage ("FX Editor") {}

    void setConnectArmed (bool isArmed)                           { connectArmed = isArmed; }
    void setWaitingForLinkID (const juce::String& linkID)         { waitingLinkID = linkID; }

    ParameterConnectionManager connectionManager;
    bool connectArmed = false;
    juce::String waitingLinkID;
};
