/*
 * A button that shows one of two pictures, or a drawn face with a lamp when neither is valid. The
 * constructor prepares both pictures once; painting then merely picks one. Each has its own
 * painter, so changing state doesn't discard the other's reduced copy.
 */
#include "controls/RButton.h"

#include "controls/Artwork.h"
#include "controls/DrawnLook.h"

namespace
{
    void drawButton (juce::Graphics& g, juce::Rectangle<float> bounds, bool isOn)
    {
        const auto face = bounds.reduced (2.0f, 2.0f).withTrimmedBottom (2.0f);
        // Corners, lamp and line width all follow the shorter side: a button of 100 by 40 has a
        // face of 96 by 34, so size is 34 and the lamp about 11 long.
        const auto size = juce::jmin (face.getWidth(), face.getHeight());

        if (size < 4.0f)
            return;

        DrawnLook::fillRaised (g, DrawnLook::roundedBox (face, size * 0.16f), isOn ? DrawnLook::body.darker (0.3f) : DrawnLook::body,
                               isOn ? 1.0f : 2.5f);

        juce::Path lamp;
        lamp.startNewSubPath (face.getCentreX() - size * 0.16f, face.getCentreY());
        lamp.lineTo (face.getCentreX() + size * 0.16f, face.getCentreY());

        if (isOn)
        {
            DrawnLook::strokeGlowing (g, lamp, DrawnLook::accent, size * 0.11f);
        }
        else
        {
            g.setColour (DrawnLook::groove);
            g.strokePath (lamp, { size * 0.11f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded });
        }
    }
}

RButton::RButton (juce::Image onImage, juce::Image offImage, bool toggle, float opacity)
    : Button ({}), on (std::move (onImage)), off (std::move (offImage))
{
    Artwork::trimSharedTransparentPadding (on, off);
    // Also records which kind of button this is, as paintButton asks isToggleable to choose
    // between the toggle state and being held down.
    setToggleable (toggle);
    setClickingTogglesState (toggle);
    Artwork::applyOpacity (on, opacity);
    Artwork::applyOpacity (off, opacity);
}

void RButton::paint (juce::Graphics& g)
{
    paintButton (g, isOver(), isDown());
}

void RButton::paintButton (juce::Graphics& g, bool, bool isHeldDown)
{
    const auto shownOn = isToggleable() ? getToggleState() : isHeldDown;

    if (! on.isValid() && ! off.isValid())
        drawButton (g, getLocalBounds().toFloat(), shownOn);
    else if (shownOn)
        onPainter.draw (g, on, getLocalBounds());
    else
        offPainter.draw (g, off, getLocalBounds());
}
