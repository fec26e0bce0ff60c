#pragma once

#include "controls/PicturePainter.h"

/** A vertical slider whose thumb is the user's picture; it draws itself without one. */
class RFader : public juce::Slider
{
public:
    RFader (juce::Image capImage, float opacity);

    void paint (juce::Graphics&) override;

private:
    juce::Image cap;
    PicturePainter painter;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RFader)
};
