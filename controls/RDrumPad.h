#pragma once

#include "controls/PicturePainter.h"
#include "controls/ViewTimer.h"

/** Plays one note while it is pressed and lights up while that note sounds, whoever plays it. */
class RDrumPad : public juce::Component,
                 private ViewTimer,
                 private juce::MidiKeyboardState::Listener
{
public:
    /** The picture's left half is the pad at rest, its right half the lit one.
        The state must outlive the pad. With useStoredState it shows storedState and no notes.
    */
    RDrumPad (juce::MidiKeyboardState&, juce::Image padImage, int midiNote, bool useStoredState, float opacity,
              juce::Colour offColour, juce::Colour onColour, bool colourise);
    ~RDrumPad() override;

    /** Makes the picture that is drawn from the one that was given. */
    void applyColorization();

    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;

    bool storedState = false; // repaint after a change
    std::function<void()> onPress, onRelease;

private:
    void timerCallback() override;
    void handleNoteOn (juce::MidiKeyboardState*, int midiChannel, int note, float velocity) override;   // any thread
    void handleNoteOff (juce::MidiKeyboardState*, int midiChannel, int note, float velocity) override;  // any thread
    void setHovered (bool isHovered);
    void release();

    juce::MidiKeyboardState& keyboard;
    const juce::Image original;
    juce::Image coloured;
    const int note;
    const bool showsStoredState, colourised;
    const float opacity;
    const juce::Colour colourOff, colourOn;
    std::atomic<bool> notesChanged { false };
    bool hovered = false, pressed = false, lit = false;
    PicturePainter restPainter, litPainter;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RDrumPad)
};
