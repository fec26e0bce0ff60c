#pragma once

#include "widgets/rows/RowSliderLook.h"

/** A colour selector in a call-out. Stays until a click outside it, Escape, or the end of this object. */
class ColourPicker final : private juce::ChangeListener
{
public:
    /** Looking changes nothing: onChange comes only for what the user picks. onClose may delete this. */
    ColourPicker (juce::Colour start, const juce::String& name, juce::Point<int> size, juce::Rectangle<int> screenAreaToPointAt);
    ~ColourPicker() override;

    std::function<void (juce::Colour)> onChange;
    std::function<void()> onClose;

private:
    class Box;

    void changeListenerCallback (juce::ChangeBroadcaster*) override;

    juce::SharedResourcePointer<RowSliderLook> look; // the program's own has no room for the sliders' numbers
    juce::ColourSelector selector;
    std::unique_ptr<Box> box;
};
