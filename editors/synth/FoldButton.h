#pragma once

/** The header of something that folds: "v Title" while it is expanded, "> Title" while it isn't. */
class FoldButton final : public juce::TextButton
{
public:
    FoldButton (const juce::String& title, const juce::String& tooltip, juce::Colour colour) : TextButton (title, tooltip)
    {
        setButtonText ("v " + title);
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
        setButtonText ((expanded ? "v " : "> ") + getName());
    }

    bool expanded = true;
};
