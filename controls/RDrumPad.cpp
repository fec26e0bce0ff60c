#include "controls/RDrumPad.h"

#include "controls/Artwork.h"
#include "controls/DrawnLook.h"

namespace
{
    constexpr int channelOfClicks = 1, allChannels = 0xffff;

    void drawPad (juce::Graphics& g, juce::Rectangle<float> bounds, juce::Colour colour, bool isLit, bool isHovered)
    {
        const auto face = bounds.reduced (2.0f).withTrimmedBottom (2.0f);

        if (face.isEmpty())
            return;

        const auto corner = juce::jmin (6.0f, juce::jmin (face.getWidth(), face.getHeight()) * 0.12f);
        const auto shape = DrawnLook::roundedBox (face, corner);
        DrawnLook::fillRaised (g, shape, colour, isLit ? 1.0f : 3.0f);

        if (isLit)
        {
            g.setGradientFill ({ juce::Colours::white.withAlpha (0.45f), face.getCentreX(), face.getCentreY(),
                                 juce::Colours::transparentWhite, face.getCentreX(), face.getBottom() + face.getHeight() * 0.1f, true });
            g.fillPath (shape);
        }
        else if (isHovered)
        {
            g.setColour (juce::Colours::white.withAlpha (0.1f));
            g.fillPath (shape);
        }
    }
}

RDrumPad::RDrumPad (juce::MidiKeyboardState& state, juce::Image padImage, int midiNote, bool useStoredState, float pictureOpacity,
                    juce::Colour offColour, juce::Colour onColour, bool colourise)
    : ViewTimer (this), keyboard (state), original (std::move (padImage)), note (midiNote), showsStoredState (useStoredState),
      colourised (colourise), opacity (pictureOpacity), colourOff (offColour), colourOn (onColour)
{
    applyColorization();

    if (showsStoredState)
        return;

    keyboard.addListener (this);
    startTimerHz (30);
}

RDrumPad::~RDrumPad()
{
    keyboard.removeListener (this);
    stopTimer();
    release(); // a pad taken away under the mouse must not leave its note hanging
}

void RDrumPad::applyColorization()
{
    if (! original.isValid())
        return;

    coloured = original.createCopy();

    if (colourised)
    {
        std::array<float, 2> hue, saturation, brightness; // of the two halves
        colourOff.getHSB (hue[0], saturation[0], brightness[0]);
        colourOn.getHSB (hue[1], saturation[1], brightness[1]);

        juce::Image::BitmapData pixels (coloured, juce::Image::BitmapData::readWrite);

        for (int y = 0; y < pixels.height; ++y)
        {
            for (int x = 0; x < pixels.width; ++x)
            {
                const size_t half = x < pixels.width / 2 ? 0 : 1;
                const auto pixel = pixels.getPixelColour (x, y);
                const auto amount = 1.5f * pixel.getBrightness();

                pixels.setPixelColour (x, y, juce::Colour (hue[half] * amount, saturation[half] * amount,
                                                           brightness[half] * amount, pixel.getFloatAlpha()));
            }
        }
    }

    Artwork::applyOpacity (coloured, opacity);
    restPainter = {};
    litPainter = {};
}

void RDrumPad::mouseEnter (const juce::MouseEvent&)    { setHovered (true); }
void RDrumPad::mouseExit (const juce::MouseEvent&)     { setHovered (false); }

void RDrumPad::setHovered (bool isHovered)
{
    hovered = isHovered;

    if (! coloured.isValid()) // artwork has no such state
        repaint();
}

void RDrumPad::mouseDown (const juce::MouseEvent&)
{
    pressed = true;
    keyboard.noteOn (channelOfClicks, note, 1.0f);

    if (onPress != nullptr)
        onPress();
}

void RDrumPad::mouseUp (const juce::MouseEvent&)
{
    release();

    if (onRelease != nullptr)
        onRelease();
}

void RDrumPad::release()
{
    if (std::exchange (pressed, false))
        keyboard.noteOff (channelOfClicks, note, 1.0f);
}

void RDrumPad::handleNoteOn (juce::MidiKeyboardState*, int, int, float)     { notesChanged = true; }
void RDrumPad::handleNoteOff (juce::MidiKeyboardState*, int, int, float)    { notesChanged = true; }

void RDrumPad::timerCallback()
{
    if (! notesChanged.exchange (false))
        return;

    const auto sounds = keyboard.isNoteOnForChannels (allChannels, note);

    if (std::exchange (lit, sounds) != sounds)
        repaint();
}

void RDrumPad::paint (juce::Graphics& g)
{
    const auto shown = showsStoredState ? storedState : lit;

    if (coloured.isValid())
    {
        const auto frameWidth = coloured.getWidth() / 2;
        (shown ? litPainter : restPainter)
            .draw (g, coloured, { shown ? frameWidth : 0, 0, frameWidth, coloured.getHeight() }, getLocalBounds());
    }
    else
    {
        drawPad (g, getLocalBounds().toFloat(), shown ? colourOn : colourOff, shown, hovered);
    }
}
