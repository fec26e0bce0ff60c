#pragma once

/** The strip across the top of the window: the program's name, and what one does with projects. */
class AppTopBar final : public juce::Component
{
public:
    AppTopBar();

    std::function<void()> onNewClicked, onOpenClicked, onSaveClicked, onExportClicked;

    void paint (juce::Graphics& g) override    { g.fillAll (juce::Colour (0xff282828)); }
    void resized() override;

private:
    juce::Label title { {}, "Vantrel " VANTREL_VERSION };
    juce::TextButton newButton { "New" }, openButton { "Open" }, saveButton { "Save" }, exportButton { "Export Plugin" };
};
