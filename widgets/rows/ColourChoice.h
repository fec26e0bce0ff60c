#pragma once

#include "widgets/rows/ColourPicker.h"

/** A colour, and a button that lets the user change it. */
class ColourChoice final : public juce::Component
{
public:
    explicit ColourChoice (const juce::String& buttonText, juce::Point<int> sizeOfPicker = { 400, 500 });

    /** The user has chosen another colour; comes all the while the mouse moves over the colours. */
    std::function<void()> onChange;

    /** Around each visit to the picker. */
    std::function<void()> onOpen, onClose;

    juce::Colour getColour() const noexcept    { return colour; }
    void setColour (juce::Colour newColour);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void openPicker();
    void picked (juce::Colour);

    const juce::Point<int> pickerSize;
    juce::Colour colour;
    juce::TextButton button;
    std::unique_ptr<ColourPicker> picker;
};
