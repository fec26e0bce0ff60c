#include "controls/RLabel.h"

RLabel::RLabel()
{
    for (auto id : { backgroundColourId, outlineColourId, backgroundWhenEditingColourId, outlineWhenEditingColourId })
        setColour (id, juce::Colours::transparentWhite);

    setColour (textColourId, juce::Colours::white);
    setJustificationType (juce::Justification::centred);
    setMinimumHorizontalScale (0.1f);
    setEditable (false, false, false);
    setInterceptsMouseClicks (false, false);
}
