#pragma once

#include "widgets/rows/RowLook.h"
#include "widgets/themes/Palette.h"

/** The application's look gives sliders no value box, and no room for the thumb at the ends. */
struct RowSliderLook final : public RowLook
{
    RowSliderLook()
    {
        setColour (juce::Slider::backgroundColourId, DarkColors::border);
        setColour (juce::Slider::trackColourId, DarkColors::accent.withAlpha (0.45f));
        setColour (juce::Slider::textBoxOutlineColourId, DarkColors::controlBorder);
        setColour (juce::Slider::textBoxBackgroundColourId, DarkColors::controlBg);
    }

    juce::Slider::SliderLayout getSliderLayout (juce::Slider& slider) override
    {
        return LookAndFeel_V4::getSliderLayout (slider);
    }

    /** The framework's own box swallows the wheel, and the panel would stop scrolling at each. */
    juce::Label* createSliderTextBox (juce::Slider& slider) override
    {
        const std::unique_ptr<juce::Label> model (LookAndFeel_V4::createSliderTextBox (slider));
        auto* box = new juce::Label;
        model->copyAllExplicitColoursTo (*box);
        box->setJustificationType (model->getJustificationType());
        box->setKeyboardType (juce::TextInputTarget::decimalKeyboard);
        box->setAccessible (false); // the slider speaks for it
        return box;
    }

    int getSliderThumbRadius (juce::Slider&) override    { return 10; }
    juce::BorderSize<int> getLabelBorderSize (juce::Label&) override    { return { 1, 2, 1, 2 }; }
};
