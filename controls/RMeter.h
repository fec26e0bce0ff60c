#pragma once

#include "controls/LevelRange.h"
#include "controls/PicturePainter.h"
#include "controls/ViewTimer.h"

/** A level meter that uncovers its "on" picture from the bottom up, over the "off" picture. */
class RMeter : public juce::Component,
               private ViewTimer
{
public:
    /** The source is asked on the message thread, 60 times a second. A full meter ignores it. */
    RMeter (std::function<float()>&& levelSource, juce::Image offImage, juce::Image onImage,
            float minReading, float maxReading, bool showFull, float opacity);
    ~RMeter() override;

    void paint (juce::Graphics&) override;

private:
    void timerCallback() override;
    bool isDrawn() const noexcept    { return ! on.isValid() && ! off.isValid(); }
    int getLitHeight (float reading) const noexcept;

    std::function<float()> source;
    juce::Image off, on;
    LevelRange range;
    float level = -60.0f;
    bool full;
    PicturePainter offPainter, onPainter;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RMeter)
};
