#pragma once

/** Takes MIDI messages from any thread to the audio thread, which never waits for the others.
    Those that come while it is full are dropped.
*/
class MidiInbox
{
public:
    /** Any thread but the audio thread. */
    void add (const juce::MidiMessage&);

    /** Audio thread. A message keeps its distance to the ones around it, and comes one block later than it was added. */
    void takeBlock (juce::MidiBuffer& destination, int numSamples, double sampleRate) noexcept;

    /** Audio thread, or while it doesn't run: drops what waits. */
    void clear() noexcept;

    static constexpr int capacity = 1024;        // messages
    static constexpr int longCapacity = 1 << 15; // bytes of those that are longer than three: system exclusive ones
    static constexpr int maxBytesInBlock = capacity * 16 + longCapacity; // of a juce::MidiBuffer

private:
    struct Entry
    {
        juce::uint8 data[3]; // of a short message
        int numBytes;
        double timeMs;
    };

    const juce::uint8* takeBytes (const Entry&) noexcept;

    juce::SpinLock writers; // among themselves
    juce::AbstractFifo fifo { capacity }, longFifo { longCapacity };
    std::array<Entry, capacity> entries;
    std::array<juce::uint8, longCapacity> longBytes;

    // Audio thread
    std::array<juce::uint8, longCapacity> longMessage;
    double lastBlockMs = 0.0;
};
