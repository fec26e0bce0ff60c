#pragma once

/** The bar of pages, with the switches for connecting and testing. */
class AppNavigation final : public juce::Component
{
public:
    enum Page { homePage, guiDesignerPage, sampleEditorPage, fxEditorPage, synthEditorPage, expansionsPage, playgroundPage, marketplacePage, settingsPage };

    std::function<void (Page)> onPageSelected;
    std::function<void (bool)> onConnectToggled, onTestToggled;

    /** Both without a callback. */
    void showPage (Page) {}
    void setConnectOn (bool) {}
};
