#pragma once

#include "widgets/StandInPanel.h"

/** The effects of the preset; clicking a parameter picks it for a link. */
class FXEditorPanel final : public StandInPanel
{
public:
    FXEditorPanel() : StandInPanel ("Effects") {}

    void setPresetState (const juce::ValueTree&) {}

    std::function<void (juce::String key)> onParameterPicked;
};
