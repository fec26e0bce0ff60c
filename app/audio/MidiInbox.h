#pragma once

/** Takes short MIDI messages from any thread to the audio thread, which never waits for the others.
    Longer ones are dropped, and so are those that come while it is full.
*/
class MidiInbox
{
public:
    /** Any thread but the audio thread. */
    void add (const juce::MidiMessage&);

    /** Audio thread. A message keeps its distance to the ones around it, and comes one block later than it was added. */
    void takeBlock (juce::MidiBuffer& destination, int numSamples, double sampleRate) noexcept;

    static constexpr int capacity = 1024;

private:
    struct Entry
    {
        juce::uint8 data[3];
        int numBytes;
        double timeMs;
    };

    juce::SpinLock writers; // among themselves
    juce::AbstractFifo fifo { capacity };
    std::array<Entry, capacity> entries;
    double lastBlockMs = 0.0; // audio thread
};
