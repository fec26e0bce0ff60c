#pragma once

#include "controls/PicturePainter.h"

/** A rotary control that shows one square frame of a vertical film strip, or draws itself without one. */
class RKnob : public juce::Slider
{
public:
    /** Frames are as tall as the strip is wide, whatever height is given. */
    RKnob (juce::Image filmStrip, int frameHeight, float opacity);

    void paint (juce::Graphics&) override;

private:
    juce::Image strip;
    int frameSize, numFrames;
    PicturePainter painter;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RKnob)
};
