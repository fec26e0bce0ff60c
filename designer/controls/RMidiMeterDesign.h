#pragma once

#include "controls/RMidiMeter.h"
#include "designer/controls/DesignControl.h"

/** Shows its stored state while the interface is being designed, and notes in preview mode. */
class RMidiMeterDesign final : public DesignControl
{
public:
    /** The state must outlive it. */
    RMidiMeterDesign (juce::ValueTree controlNode, juce::MidiKeyboardState&);

    void rebuild() override;

private:
    void nodeChanged (const juce::Identifier& property) override;

    juce::MidiKeyboardState& keyboardState;
    RMidiMeter* light = nullptr;
};
