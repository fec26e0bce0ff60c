#pragma once

#include "designer/controls/DesignControl.h"

/** A double click edits the text. In preview mode a label with a panel or a link works as a switch. */
class RLabelDesign final : public DesignControl
{
public:
    explicit RLabelDesign (juce::ValueTree controlNode);

    void rebuild() override;
    void setParameterValue (float value) override    { setTriedState (IDs::toggleState, value > 0.5f); }

    void mouseDown (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;

private:
    void modeChanged() override    { repaint(); }
};
