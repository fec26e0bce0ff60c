#pragma once

#include "controls/PicturePainter.h"

/** Shows one picture while it is on (or, as a momentary button, held down) and another while it is off. */
class RButton : public juce::Button
{
public:
    RButton (juce::Image onImage, juce::Image offImage, bool toggle, float opacity);

    void paint (juce::Graphics&) override;
    void paintButton (juce::Graphics&, bool isHighlighted, bool isDown) override;

private:
    juce::Image on, off;
    PicturePainter onPainter, offPainter;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RButton)
};
