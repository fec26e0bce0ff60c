#pragma once

class AudioModuleManager;

/** Lets the synthesiser be heard without a keyboard. Message thread. */
class TestNotes
{
public:
    TestNotes (AudioModuleManager&, juce::MidiKeyboardState&);

    /** Half a second long; velocity from 0 to 1. The synthesiser stays on. */
    void play (int note, float velocity);

    /** Back to the samples. */
    void stop();

private:
    AudioModuleManager& engine;
    juce::MidiKeyboardState& keyboardState;

    JUCE_DECLARE_WEAK_REFERENCEABLE (TestNotes)
};
