#include "widgets/rows/ColourChoice.h"

#include "widgets/themes/Palette.h"

ColourChoice::ColourChoice (const juce::String& buttonText, juce::Point<int> sizeOfPicker)
    : pickerSize (sizeOfPicker), button (buttonText)
{
    button.onClick = [this] { openPicker(); };
    addAndMakeVisible (button);
}

void ColourChoice::setColour (juce::Colour newColour)
{
    colour = newColour;
    repaint();
}

void ColourChoice::openPicker()
{
    if (onOpen != nullptr)
        onOpen();

    picker = std::make_unique<ColourPicker> (colour, getName(), pickerSize, button.getScreenBounds());
    picker->onChange = [this] (juce::Colour newColour) { picked (newColour); };
    picker->onClose = [this]
    {
        picker.reset();

        if (onClose != nullptr)
            onClose();
    };
}

void ColourChoice::picked (juce::Colour newColour)
{
    if (newColour == colour)
        return;

    setColour (newColour);

    if (onChange != nullptr)
        onChange();
}

void ColourChoice::resized()
{
    button.setBounds (getLocalBounds().withTrimmedLeft (70).removeFromLeft (180));
}

void ColourChoice::paint (juce::Graphics& g)
{
    const auto swatch = getLocalBounds().removeFromLeft (60).reduced (2).toFloat();

    g.fillCheckerBoard (swatch, 5.0f, 5.0f, DarkColors::border, DarkColors::controlBg); // shows through
    g.setColour (colour);
    g.fillRect (swatch);
    g.setColour (juce::Colours::white);
    g.drawRect (swatch, 1.0f);
}
