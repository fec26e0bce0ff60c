#pragma once

#include "widgets/StandInPanel.h"

/** The synthesiser's parameters of the preset; clicking one picks it for a link. */
class SynthEditorPanel final : public StandInPanel
{
public:
    SynthEditorPanel() : StandInPanel ("Synthesiser") {}

    void setPresetState (const juce::ValueTree&) {}

    /** Shows the parameter that a control is linked to. */
    void navigateToParameter (const juce::String& /*linkID*/) {}

    std::function<void (juce::Identifier)> onParameterPicked;
};
