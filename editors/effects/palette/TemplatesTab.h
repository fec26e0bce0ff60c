#pragma once

/** The palette's whole layouts, as a grid of tiles. */
class TemplatesTab final : public juce::Component
{
public:
    TemplatesTab();

    std::function<void (const juce::String& name)> onTemplateSelected;

    void resized() override;

private:
    juce::Component content;
    juce::Viewport viewport;
    juce::OwnedArray<juce::Button> tiles;
};
