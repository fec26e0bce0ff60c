#pragma once

#include "widgets/dialogs/AlertBox.h"

/** An alert that asks for one line of text, with "OK" and "Cancel". */
struct TextQuestion
{
    juce::String title, message, fieldLabel {}, text {};
    juce::MessageBoxIconType icon = juce::MessageBoxIconType::NoIcon;

    void ask (AlertBox& box, std::function<void (const juce::String&)> onAgreed) const
    {
        box.ask (title, message, icon, { { fieldLabel, text } }, "OK",
                 [onAgreed] (const juce::StringArray& texts) { onAgreed (texts[0]); });
    }
};
