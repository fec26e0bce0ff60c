#include "controls/RVUMeter.h"

#include "controls/Artwork.h"
#include "controls/DrawnLook.h"
#include "controls/FilmStrip.h"

namespace
{
    constexpr int numDrawnPositions = 128;

    /** The frames of a strip that runs to the right, one below the other; any other picture as it is. */
    juce::Image standUpright (const juce::Image& picture, int frameHeight)
    {
        const FilmStrip frames (picture.getBounds());

        if (! frames.isHorizontal || frames.frameSize != frameHeight)
            return picture;

        juce::Image upright (juce::Image::ARGB, picture.getHeight(), picture.getWidth(), true);
        juce::Graphics g (upright);

        for (int i = 0; i < frames.numFrames; ++i)
            g.drawImageAt (picture.getClippedImage (frames.getFrame (i)), 0, i * frameHeight);

        return upright;
    }

    void drawDial (juce::Graphics& g, juce::Rectangle<float> bounds, float proportion)
    {
        const auto face = bounds.reduced (2.0f).withTrimmedBottom (1.0f);

        if (face.getWidth() < 8.0f || face.getHeight() < 8.0f)
            return;

        constexpr auto widest = 0.75f; // radians to either side of the top
        constexpr auto redFrom = 0.78f;
        const auto radius = juce::jmin (face.getHeight() * 0.76f, face.getWidth() * 0.58f);
        const juce::Point<float> pivot (face.getCentreX(), face.getCentreY() + radius * 0.56f);
        const auto angleOf = [] (float position) { return widest * (2.0f * position - 1.0f); };
        const auto line = juce::jmax (1.0f, radius * 0.025f);

        const auto window = DrawnLook::roundedBox (face, juce::jmin (face.getWidth(), face.getHeight()) * 0.08f);
        DrawnLook::fillSunken (g, window, juce::Colour (0xff1a1d22));
        g.reduceClipRegion (window); // the needle's hub lies half behind the frame

        for (auto [from, to, colour] : { std::tuple { 0.0f, redFrom, juce::Colour (0xffd8dde5) },
                                         { redFrom, 1.0f, juce::Colour (0xffff4f4a) } })
        {
            juce::Path scale;
            scale.addCentredArc (pivot.x, pivot.y, radius, radius, 0.0f, angleOf (from), angleOf (to), true);
            g.setColour (colour);
            g.strokePath (scale, juce::PathStrokeType (line * 1.4f));
        }

        for (int tick = 0; tick <= 10; ++tick)
        {
            const auto position = (float) tick / 10.0f;
            g.setColour (position > redFrom ? juce::Colour (0xffff4f4a) : juce::Colour (0xffd8dde5));
            g.drawLine ({ pivot.getPointOnCircumference (radius, angleOf (position)),
                          pivot.getPointOnCircumference (radius * (tick % 5 == 0 ? 1.13f : 1.07f), angleOf (position)) }, line);
        }

        juce::Path needle;
        needle.startNewSubPath (pivot.getPointOnCircumference (radius * 0.2f, angleOf (proportion)));
        needle.lineTo (pivot.getPointOnCircumference (radius * 1.04f, angleOf (proportion)));
        DrawnLook::strokeGlowing (g, needle, DrawnLook::accent, line * 1.3f);

        DrawnLook::fillRaised (g, DrawnLook::ellipse (juce::Rectangle<float> (radius * 0.36f, radius * 0.36f).withCentre (pivot)),
                               DrawnLook::body, line);
    }
}

RVUMeter::RVUMeter (std::function<float()>&& levelSource, juce::Image filmStrip, int heightOfFrame,
                    float minReading, float maxReading, bool showFirstFrame, float opacity)
    : ViewTimer (this), source (std::move (levelSource)), strip (standUpright (filmStrip, heightOfFrame)),
      frameHeight (juce::jmax (1, heightOfFrame)),
      range { minReading, maxReading }, firstFrameOnly (showFirstFrame)
{
    trimTransparentFramePadding();
    numFrames = strip.isValid() ? juce::jmax (1, strip.getHeight() / frameHeight) : numDrawnPositions;
    Artwork::applyOpacity (strip, opacity);

    if (! firstFrameOnly)
        startTimerHz (60);
}

RVUMeter::~RVUMeter()
{
    stopTimer();
}

void RVUMeter::trimTransparentFramePadding()
{
    shownPart = Artwork::getOpaqueFrameBounds (strip, frameHeight);

    if (shownPart.isEmpty())
        shownPart = { strip.getWidth(), frameHeight };
}

int RVUMeter::getFrame (float reading) const noexcept
{
    return firstFrameOnly ? 0 : (int) ((float) (numFrames - 1) * range.getProportion (reading));
}

void RVUMeter::paint (juce::Graphics& g)
{
    const auto frame = getFrame (level);

    if (strip.isValid())
        painter.draw (g, strip, shownPart.translated (0, frame * frameHeight), getLocalBounds());
    else
        drawDial (g, getLocalBounds().toFloat(), (float) frame / (float) (numFrames - 1));
}

void RVUMeter::timerCallback()
{
    const auto before = getFrame (level);
    level = source();

    if (getFrame (level) != before)
        repaint();
}
