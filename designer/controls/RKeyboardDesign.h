#pragma once

#include "designer/controls/DesignControl.h"

class RKeyboardDesign final : public DesignControl
{
public:
    /** The state must outlive it. */
    RKeyboardDesign (juce::ValueTree controlNode, juce::MidiKeyboardState&);

    void rebuild() override;

private:
    juce::MidiKeyboardState& keyboardState;
};
