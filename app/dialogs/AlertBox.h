#pragma once

/** Asks or tells the user something over the whole application, one thing at a time: a new one replaces the last. */
class AlertBox
{
public:
    struct Button
    {
        juce::String text;
        int result;
        juce::KeyPress key;
    };

    using Buttons = std::vector<Button>;

    /** The result is 0 when the box goes without an answer. Nothing is called any more once this object is gone. */
    void show (const juce::String& title, const juce::String& message, juce::MessageBoxIconType, const Buttons&, std::function<void (int result)> onResult = {});

    /** With the one button "OK". */
    void show (const juce::String& title, const juce::String& message, juce::MessageBoxIconType);

private:
    std::unique_ptr<juce::AlertWindow> window;

    JUCE_DECLARE_WEAK_REFERENCEABLE (AlertBox)
};
