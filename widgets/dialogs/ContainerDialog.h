#pragma once

/** A window of the size of its content. Closing it only hides it. */
class ContainerDialog : public juce::DialogWindow
{
public:
    ContainerDialog (const juce::String& title, std::unique_ptr<juce::Component> sizedContent);

    void closeButtonPressed() override    { setVisible (false); }

    static void styleTitle (juce::Label&);
};
