#pragma once

#include "controls/PicturePainter.h"
#include "controls/ViewTimer.h"

/** A light that any note-on switches on and any note-off switches off. */
class RMidiMeter : public juce::Component,
                   private ViewTimer,
                   private juce::MidiKeyboardState::Listener
{
public:
    /** The state must outlive the light. With useStoredState it shows storedState and no notes. */
    RMidiMeter (juce::MidiKeyboardState&, juce::Image onImage, juce::Image offImage, bool useStoredState, float opacity);
    ~RMidiMeter() override;

    void paint (juce::Graphics&) override;

    bool storedState = false; // repaint after a change

private:
    void timerCallback() override;
    void handleNoteOn (juce::MidiKeyboardState*, int midiChannel, int note, float velocity) override;   // any thread
    void handleNoteOff (juce::MidiKeyboardState*, int midiChannel, int note, float velocity) override;  // any thread

    juce::MidiKeyboardState& keyboard;
    juce::Image on, off;
    const bool showsStoredState;
    std::atomic<bool> noteActive { false };
    bool lit = false;
    PicturePainter onPainter, offPainter;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RMidiMeter)
};
