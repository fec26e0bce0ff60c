#pragma once

#include "app/pages/StandInPage.h"

/** The inspector: the properties of the selected control. */
class UIEditor final : public StandInPage
{
public:
    explicit UIEditor (const juce::ValueTree& /*project*/) : StandInPage ("Properties") {}

    void showFirstPanel() {}
};
