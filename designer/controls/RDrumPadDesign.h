#pragma once

#include "controls/RDrumPad.h"
#include "designer/controls/DesignControl.h"

/** Shows its stored state while the interface is being designed; in preview mode it plays and lights up. */
class RDrumPadDesign final : public DesignControl
{
public:
    /** The state must outlive it. */
    RDrumPadDesign (juce::ValueTree controlNode, juce::MidiKeyboardState&);

    void rebuild() override;

private:
    void nodeChanged (const juce::Identifier& property) override;
    void setLit (bool isLit);

    juce::MidiKeyboardState& keyboardState;
    RDrumPad* pad = nullptr;
};
