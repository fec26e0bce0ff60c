#pragma once

/** A window of fixed size that edits a container. Closing it only hides it. */
class ContainerDialog : public juce::DialogWindow
{
public:
    ContainerDialog (const juce::String& title, std::unique_ptr<juce::Component> sizedContent);

    void closeButtonPressed() override    { setVisible (false); }

    static void styleTitle (juce::Label&);
};
