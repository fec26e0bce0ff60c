#include "designer/canvas/ControlBuffer.h"

static constexpr int mostPixels = 2048 * 2048;

void ControlBuffer::paint (juce::Graphics& g)
{
    const auto scale = g.getInternalContext().getPhysicalPixelScaleFactor();
    const auto area = (control.getLocalBounds().toFloat() * scale).getSmallestIntegerContainer();

    if (area.isEmpty())
        return;

    if ((juce::int64) area.getWidth() * area.getHeight() > mostPixels)
    {
        releaseResources();
        control.paintEntireComponent (g, false); // only what shows of it
        return;
    }

    if (std::exchange (isOld, false) || picture.getBounds() != area || ! juce::exactlyEqual (pictureScale, scale))
    {
        picture = juce::Image (juce::Image::ARGB, area.getWidth(), area.getHeight(), true);
        pictureScale = scale;

        juce::Graphics pictureGraphics (picture);
        pictureGraphics.addTransform (juce::AffineTransform::scale (scale));
        control.paintEntireComponent (pictureGraphics, true);
    }

    g.setColour (juce::Colours::black.withAlpha (control.getAlpha()));
    g.drawImageTransformed (picture, juce::AffineTransform::scale (1.0f / scale));
}
