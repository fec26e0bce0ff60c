#pragma once

/** Asks or tells the user something over the whole application, one thing at a time: a new one replaces the last.
    Never blocks. Keep it as a member: its window closes with it, and nothing is called any more once it is gone. */
class AlertBox
{
public:
    struct Button
    {
        juce::String text;
        int result;
        juce::KeyPress key {};
    };

    struct Field
    {
        juce::String label, text {};
    };

    using Buttons = std::vector<Button>;

    /** The result is 0 when the box goes without an answer. */
    void show (const juce::String& title, const juce::String& message, juce::MessageBoxIconType, const Buttons&,
               std::function<void (int result)> onResult = {});

    /** With the one button "OK". */
    void show (const juce::String& title, const juce::String& message, juce::MessageBoxIconType);

    /** With a button that agrees, and "Cancel". */
    void confirm (const juce::String& title, const juce::String& message, juce::MessageBoxIconType,
                  const juce::String& agreeText, std::function<void()> onAgreed);

    /** The same with lines of text to fill in. */
    void ask (const juce::String& title, const juce::String& message, juce::MessageBoxIconType, const std::vector<Field>&,
              const juce::String& agreeText, std::function<void (const juce::StringArray& texts)> onAgreed);

    /** Says something that outlives whoever says it; there is no answer. */
    static void tell (const juce::String& title, const juce::String& message, juce::MessageBoxIconType);

    /** For a message: one name a line, and how many more there are, as the box has to fit on the screen. */
    static juce::String listNames (const juce::StringArray& names, int mostNames = 20);
    static juce::String listNames (const juce::Array<juce::File>&);

private:
    void open (std::unique_ptr<juce::AlertWindow>, std::function<void (int)> onResult);

    std::unique_ptr<juce::AlertWindow> window;

    JUCE_DECLARE_WEAK_REFERENCEABLE (AlertBox)
};
