#pragma once

#include "app/pages/Pages.h"

class PageSwitcher;

/** Links a designed control to a parameter by two clicks: switch "Connect" on, choose the control on the canvas, then the
    parameter in a panel, of whichever page.
*/
class ConnectMode
{
public:
    ConnectMode (Pages&, PageSwitcher&);

    // What the pages report
    void pageChanged();
    void connectToggled (bool isOn);
    void modeChanged (bool isArmed, RightDockPanel::ConnectMode);
    void controlSelected (const juce::String& linkID, int compIndex);
    void parameterPicked (const juce::String& key);
    void layerParameterPicked (const juce::String& parameterID, const juce::String& layerId, const juce::String& moduleID);

private:
    juce::ValueTree getSelectedControl() const;
    int getPendingIndex() const;
    void chooseControl (const juce::ValueTree& controlNode, RightDockPanel::ConnectMode);
    void link (const juce::String& linkID);
    void finish();

    Pages& pages;
    PageSwitcher& pageSwitcher;
    juce::ValueTree pending; // the control that waits for its parameter
};
