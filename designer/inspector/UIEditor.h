#pragma once

#include "widgets/StandInPanel.h"

/** The inspector: the properties of the selected control. */
class UIEditor final : public StandInPanel
{
public:
    explicit UIEditor (const juce::ValueTree& /*project*/) : StandInPanel ("Properties") {}

    void showFirstPanel() {}
};
