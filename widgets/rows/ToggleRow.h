#pragma once

#include "widgets/rows/PropertyRow.h"

/** A tick box; stores true or false. */
class ToggleRow final : public PropertyRow
{
public:
    explicit ToggleRow (const Target& target, const juce::String& buttonText = {}) : PropertyRow (target), button (buttonText)
    {
        button.setTitle (target.label);
        button.setClickingTogglesState (false); // it shows what is stored
        button.onClick = [this] { commit (! button.getToggleState()); };
        addAndMakeVisible (button);
        refresh();
    }

    juce::ToggleButton& getButton() noexcept    { return button; }

    void refresh() override    { button.setToggleState ((bool) getStoredValue(), juce::dontSendNotification); }

private:
    juce::ToggleButton button;
};
