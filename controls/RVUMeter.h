#pragma once

#include "controls/LevelRange.h"
#include "controls/PicturePainter.h"
#include "controls/ViewTimer.h"

/** A level meter that shows one frame of a vertical film strip. */
class RVUMeter : public juce::Component,
                 private ViewTimer
{
public:
    /** The source is asked on the message thread, 60 times a second. */
    RVUMeter (std::function<float()>&& levelSource, juce::Image filmStrip, int frameHeight,
              float minReading, float maxReading, bool showFirstFrame, float opacity);
    ~RVUMeter() override;

    void paint (juce::Graphics&) override;

private:
    void timerCallback() override;
    void trimTransparentFramePadding();
    int getFrame (float reading) const noexcept;

    std::function<float()> source;
    juce::Image strip;
    int frameHeight, numFrames;
    juce::Rectangle<int> shownPart; // of the first frame
    LevelRange range;
    float level = -60.0f;
    bool firstFrameOnly;
    PicturePainter painter;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RVUMeter)
};
