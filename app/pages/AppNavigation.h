#pragma once

/** The bar of pages, with the switches for connecting and testing. */
class AppNavigation final : public juce::Component
{
public:
    enum Page { homePage, guiDesignerPage, sampleEditorPage, fxEditorPage, synthEditorPage, expansionsPage,
                playgroundPage, marketplacePage, settingsPage };

    AppNavigation();
    ~AppNavigation() override;

    /** A click on another page reports the page that is left as well, and first. */
    std::function<void (Page)> onPageSelected;
    std::function<void (bool)> onConnectToggled, onTestToggled;

    // All without a callback. A page without a button leaves the one before selected.
    void showPage (Page);
    void setConnectOn (bool isOn)    { connectButton.setToggleState (isOn, juce::dontSendNotification); }
    void setTestOn (bool isOn)       { testButton.setToggleState (isOn, juce::dontSendNotification); }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    class PageButton;

    /** Looks like text on the bar, with a frame of this colour while it is on. */
    struct Toggle final : public juce::ToggleButton
    {
        Toggle (const juce::String& buttonText, juce::Colour outline) : ToggleButton (buttonText), outlineWhenOn (outline) {}
        void paintButton (juce::Graphics&, bool isHighlighted, bool isDown) override;

        const juce::Colour outlineWhenOn;
    };

    juce::OwnedArray<PageButton> pageButtons;
    Toggle connectButton { "Connect", juce::Colours::limegreen }, testButton { "Test", juce::Colours::transparentBlack };
};
