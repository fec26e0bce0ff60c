#include "controls/RMidiMeter.h"

#include "controls/Artwork.h"

RMidiMeter::RMidiMeter (juce::MidiKeyboardState& state, juce::Image onImage, juce::Image offImage, bool useStoredState, float opacity)
    : ViewTimer (this), keyboard (state), on (std::move (onImage)), off (std::move (offImage)), showsStoredState (useStoredState)
{
    Artwork::trimSharedTransparentPadding (on, off);
    Artwork::applyOpacity (on, opacity);
    Artwork::applyOpacity (off, opacity);

    if (showsStoredState)
        return;

    keyboard.addListener (this);
    startTimerHz (60);
}

RMidiMeter::~RMidiMeter()
{
    keyboard.removeListener (this);
    stopTimer();
}

void RMidiMeter::handleNoteOn (juce::MidiKeyboardState*, int, int, float)     { noteActive = true; }
void RMidiMeter::handleNoteOff (juce::MidiKeyboardState*, int, int, float)    { noteActive = false; }

void RMidiMeter::timerCallback()
{
    const auto active = noteActive.load();

    if (std::exchange (lit, active) != active)
        repaint();
}

void RMidiMeter::paint (juce::Graphics& g)
{
    if (showsStoredState ? storedState : lit)
        onPainter.draw (g, on, getLocalBounds());
    else
        offPainter.draw (g, off, getLocalBounds());
}
