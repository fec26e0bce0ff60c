#pragma once

/** A title inside a section. Its owner shows or leaves out the rows below it. */
class CollapsibleSectionHeaderPropertyComponent final : public juce::PropertyComponent
{
public:
    explicit CollapsibleSectionHeaderPropertyComponent (const juce::String& title) : PropertyComponent (title, 35) {}

    bool collapsed = false;

    /** May delete this row. */
    std::function<void (const juce::String& title, bool collapsed)> onToggle;

    void paint (juce::Graphics&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void refresh() override {}
};
