#pragma once

#include "widgets/themes/CustomLookAndFeel.h"

/** All values in a panel's rows have one size: typed, chosen, or beside a slider or a tick box. */
struct RowLook : public juce::CustomLookAndFeel
{
    static constexpr float valueHeight = 13.0f;

    juce::Font getLabelFont (juce::Label&) override      { return juce::FontOptions (valueHeight); }
    float getToggleTextHeight() const override           { return valueHeight; }
};
