#pragma once

#include "controls/FilmStrip.h"
#include "controls/PicturePainter.h"

/** A rotary control that shows one square frame of a film strip, or draws itself without one. */
class RKnob : public juce::Slider
{
public:
    /** The strip may run downwards or to the right. Frames are square, whatever height is given. */
    RKnob (juce::Image filmStrip, int frameHeight, float opacity);

    void paint (juce::Graphics&) override;

private:
    juce::Image strip;
    FilmStrip frames;
    PicturePainter painter;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RKnob)
};
