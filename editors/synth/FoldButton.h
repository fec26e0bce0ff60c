#pragma once

/** The header of something that folds: "v Title" while it is expanded, "> Title" while it isn't. */
class FoldButton final : public juce::TextButton
{
public:
    FoldButton (const juce::String& titleToShow, const juce::String& tooltip, juce::Colour colour) : title (titleToShow)
    {
        setButtonText ("v " + title);
        setTooltip (tooltip);
        setColour (buttonColourId, colour);
        setColour (textColourOffId, juce::Colours::white);
        setColour (textColourOnId, juce::Colours::white);
    }

    bool isExpanded() const noexcept    { return expanded; }

private:
    using TextButton::clicked;

    /** Comes before onClick. */
    void clicked() override
    {
        expanded = ! expanded;
        setButtonText ((expanded ? "v " : "> ") + title);
    }

    const juce::String title;
    bool expanded = true;
};
