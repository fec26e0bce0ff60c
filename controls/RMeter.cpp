#include "controls/RMeter.h"

#include "controls/Artwork.h"
#include "controls/DrawnLook.h"

namespace
{
    void drawMeter (juce::Graphics& g, juce::Rectangle<float> bounds, float proportion)
    {
        const auto slot = bounds.reduced (1.0f).withTrimmedBottom (1.0f);
        const auto corner = juce::jmin (3.0f, slot.getWidth() * 0.2f);
        DrawnLook::fillSunken (g, DrawnLook::roundedBox (slot, corner), DrawnLook::groove);

        const auto area = slot.reduced (juce::jmin (3.0f, slot.getWidth() * 0.2f), 3.0f);
        const auto numSegments = juce::jlimit (1, 40, (int) (area.getHeight() / 5.0f));
        const auto pitch = area.getHeight() / (float) numSegments;

        for (int i = 0; i < numSegments; ++i)
        {
            const auto position = (float) i / (float) numSegments;
            const auto colour = position > 0.9f  ? juce::Colour (0xffff4f4a)
                              : position > 0.72f ? juce::Colour (0xfff7c948)
                                                 : juce::Colour (0xff4ade80);
            const auto brightness = juce::jlimit (0.0f, 1.0f, proportion * (float) numSegments - (float) i);

            g.setColour (colour.withAlpha (0.12f + 0.88f * brightness));
            g.fillRect (area.getX(), area.getBottom() - pitch * (float) (i + 1) + 1.0f, area.getWidth(), pitch - 1.0f);
        }
    }
}

RMeter::RMeter (std::function<float()>&& levelSource, juce::Image offImage, juce::Image onImage,
                float minReading, float maxReading, bool showFull, float opacity)
    : ViewTimer (this), source (std::move (levelSource)), off (std::move (offImage)), on (std::move (onImage)),
      range { minReading, maxReading }, full (showFull)
{
    Artwork::trimSharedTransparentPadding (on, off);
    Artwork::applyOpacity (on, opacity);
    Artwork::applyOpacity (off, opacity);

    if (! full)
        startTimerHz (60);
}

RMeter::~RMeter()
{
    stopTimer();
}

int RMeter::getLitHeight (float reading) const noexcept
{
    return (int) (range.getProportion (reading) * (float) getHeight());
}

void RMeter::paint (juce::Graphics& g)
{
    if (isDrawn())
    {
        drawMeter (g, getLocalBounds().toFloat(), full ? 1.0f : range.getProportion (level));
        return;
    }

    if (full)
    {
        onPainter.draw (g, on, getLocalBounds());
        return;
    }

    offPainter.draw (g, off, getLocalBounds());

    // Clipping keeps the two pictures in register at every level.
    g.reduceClipRegion (getLocalBounds().removeFromBottom (getLitHeight (level)));
    onPainter.draw (g, on, getLocalBounds());
}

void RMeter::timerCallback()
{
    const auto before = getLitHeight (level);
    level = source();
    const auto now = getLitHeight (level);

    if (now == before)
        return;

    if (isDrawn())
        repaint(); // whole segments change
    else
        repaint (0, getHeight() - juce::jmax (before, now), getWidth(), std::abs (now - before));
}
