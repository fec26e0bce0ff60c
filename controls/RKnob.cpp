#include "controls/RKnob.h"

#include "controls/Artwork.h"
#include "controls/DrawnLook.h"

namespace
{
    void drawKnob (juce::Graphics& g, juce::Rectangle<float> bounds, float proportion)
    {
        constexpr auto pi = juce::MathConstants<float>::pi;
        constexpr auto startAngle = -0.75f * pi, sweep = 1.5f * pi; // clockwise from the top: seven to five o'clock

        const auto diameter = juce::jmin (bounds.getWidth(), bounds.getHeight());
        const auto centre = bounds.getCentre();
        const auto scale = juce::jmax (0.35f, diameter / 64.0f);
        const auto angle = startAngle + sweep * proportion;
        const auto ring = diameter * 0.5f - 3.2f * scale;

        const auto arc = [&] (float from, float to)
        {
            juce::Path path;
            path.addCentredArc (centre.x, centre.y, ring, ring, 0.0f, from, to, true);
            return path;
        };

        g.setColour (DrawnLook::groove);
        g.strokePath (arc (startAngle, startAngle + sweep),
                      { 3.4f * scale, juce::PathStrokeType::curved, juce::PathStrokeType::rounded });

        if (proportion > 0.002f)
            DrawnLook::strokeGlowing (g, arc (startAngle, angle), DrawnLook::accent, 2.0f * scale);

        const auto radius = ring - 5.0f * scale;

        if (radius <= 1.0f)
            return;

        const auto skirt = juce::Rectangle<float> (2.0f * radius, 2.0f * radius).withCentre (centre);
        DrawnLook::fillRaised (g, DrawnLook::ellipse (skirt), DrawnLook::body.darker (0.25f), 3.0f * scale);

        // The cap is slightly hollow: it catches the light at its lower edge.
        const auto cap = skirt.reduced (radius * 0.16f);
        g.setGradientFill ({ DrawnLook::body.darker (0.45f), centre.x, cap.getY(),
                             DrawnLook::body.brighter (0.12f), centre.x, cap.getBottom(), false });
        g.fillEllipse (cap);

        juce::Path pointer;
        pointer.startNewSubPath (centre.getPointOnCircumference (radius * 0.42f, angle));
        pointer.lineTo (centre.getPointOnCircumference (radius * 0.88f, angle));
        g.setColour (juce::Colours::white.withAlpha (0.95f));
        g.strokePath (pointer, { 2.6f * scale, juce::PathStrokeType::curved, juce::PathStrokeType::rounded });
    }
}

RKnob::RKnob (juce::Image filmStrip, int, float opacity)
    : strip (std::move (filmStrip)),
      frames (strip.getBounds())
{
    if (! frames.isHorizontal) // rows left over below the last frame don't spoil a strip
    {
        frames.frameSize = juce::jmax (1, strip.getWidth());
        frames.numFrames = juce::jmax (1, strip.getHeight() / frames.frameSize);
    }

    setTextBoxStyle (NoTextBox, false, 0, 0);
    setSliderSnapsToMousePosition (false);
    setPopupDisplayEnabled (true, true, getParentComponent(), 2000);
    setSliderStyle (RotaryVerticalDrag);
    Artwork::applyOpacity (strip, opacity);
}

void RKnob::paint (juce::Graphics& g)
{
    const auto proportion = (float) valueToProportionOfLength (getValue());

    if (strip.isValid())
    {
        const auto frame = (int) ((float) (frames.numFrames - 1) * proportion);
        painter.draw (g, strip, frames.getFrame (frame), getLocalBounds());
    }
    else
    {
        drawKnob (g, getLocalBounds().toFloat(), proportion);
    }
}
