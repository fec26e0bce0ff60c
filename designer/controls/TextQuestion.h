#pragma once

/** A dialog that asks for a line of text. */
struct TextQuestion
{
    juce::String title, message, fieldLabel {}, text {};
    juce::MessageBoxIconType icon = juce::MessageBoxIconType::NoIcon;

    /** Opens it and returns at once; accepted gets the text when the user agrees. The dialog deletes itself. */
    juce::AlertWindow* ask (std::function<void (const juce::String&)> accepted) const;
};
