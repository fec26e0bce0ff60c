#pragma once

#include <array>

#include <juce_audio_basics/juce_audio_basics.h>

/** Plays held keys one after the other. Needs nothing of the instrument: exported plug-ins hold one too. */
class Arpeggiator
{
public:
    enum class Mode { up, down, upDown, downUp, random };
    enum class Pattern { forward, reverse, alternate, random };

    struct Settings
    {
        bool enabled = false;
        Mode mode = Mode::up;
        Pattern pattern = Pattern::forward;
        float speed = 2.0f;     // steps a second
        int octaves = 1;        // 1..4
        int steps = 8;          // after so many the sequence starts again
        float gate = 0.75f;     // share of a step that its note lasts
        float swing = 0.0f;     // 0..1; at 1 every second step comes half a step late

        bool operator== (const Settings&) const = default;
    };

    /** Sets the speed back to two steps a second. */
    void prepare (double newSampleRate, int newBlockSize);

    /** Forgets keys and position, keeps the settings; random notes come in the same order again. No note-off is sent for the
        note that sounds. */
    void reset() noexcept;

    /** Audio thread, between blocks. */
    void setSettings (const Settings&) noexcept;

    /** Audio thread. Adds to the output what shall be played; everything that is no note passes through, and everything
        when the arpeggiator is off. Before a note with octaves added stands a key pressure (that key, the key that is
        held), so that generators can go by the key as played; key pressure in the input is left out. The output needs
        room (juce::MidiBuffer::ensureSize), else it allocates. */
    void process (const juce::MidiBuffer& input, juce::MidiBuffer& output, int numSamples) noexcept;

    bool isEnabled() const noexcept    { return settings.enabled; }

    /** How long the last note can be held after all keys have gone up. */
    static double getLongestNoteSeconds (const Settings&) noexcept;

    // For the arpeggiators of layers, which come and go under held keys. Audio thread.

    /** In place of process: only notes which keys are held. */
    void listen (const juce::MidiBuffer& input) noexcept;

    /** Starts over with the keys that the other one holds between these two. */
    void takeKeysFrom (const Arpeggiator& other, int lowestKey, int highestKey) noexcept;

    /** In place of process, once it is switched off: plays the held keys as they are, each until key and pedal are up, and
        takes no new ones. */
    void playOut (const juce::MidiBuffer& input, juce::MidiBuffer& output) noexcept;

    bool holdsKeys() const noexcept    { return numHeld > 0; }
    static bool isPress (const juce::MidiMessageMetadata&) noexcept;

private:
    struct Key
    {
        juce::uint8 key, playedKey, velocity, channel;
        bool down; // else only the pedal holds it
    };

    void takeEvent (const juce::MidiMessageMetadata&, juce::MidiBuffer& output) noexcept;
    bool followKeys (const juce::MidiMessageMetadata&) noexcept;
    Key* findHeld (int key, int channel) noexcept;
    void startIfKeysAreHeld (int position) noexcept;
    void press (const Key&) noexcept;
    void removeKeysIf (bool (*condition) (const Key&)) noexcept;
    void updateSequence() noexcept;
    void arrangePass() noexcept;
    void runTo (int position, juce::MidiBuffer& output) noexcept;
    void playStep (juce::MidiBuffer& output, int position) noexcept;
    void endNote (juce::MidiBuffer& output, int position) noexcept;
    Key chooseNote() noexcept;
    double getSwingDelay (int step) const noexcept;

    Settings settings;
    double sampleRate = 44100.0, samplesPerStep = 22050.0;
    int blockSize = 512;

    std::array<Key, 128> held;          // in order of pressing
    std::array<Key, 128 * 4 * 2> sequence;
    std::array<juce::uint16, 128 * 4 * 2> order; // in which a pass takes the notes of the sequence
    int numHeld = 0, numNotes = 0;

    // Positions are samples from the start of the present block.
    double stepPosition = 0.0, noteEnd = 0.0; // stepPosition without the swing
    int stepsPlayed = 0, positionInPass = 0, numPasses = 0;
    Key sounding {};
    bool isSounding = false, isRunning = false, wasEnabled = false, pedalDown = false;
    juce::Random random { 1 };
};
