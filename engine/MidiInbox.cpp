#include "engine/MidiInbox.h"

void MidiInbox::add (const juce::MidiMessage& message)
{
    const auto* bytes = message.getRawData();
    const auto numBytes = message.getRawDataSize();
    const juce::SpinLock::ScopedLockType lock (writers);

    if (fifo.getFreeSpace() == 0 || (numBytes > 3 && longFifo.getFreeSpace() < numBytes))
        return;

    const auto scope = fifo.write (1);
    auto& entry = entries[(size_t) scope.startIndex1];
    entry.numBytes = numBytes;
    entry.timeMs = juce::Time::getMillisecondCounterHiRes();

    if (numBytes > 3)
        longFifo.write (numBytes).forEach ([&] (int index) { longBytes[(size_t) index] = *bytes++; });
    else
        std::copy_n (bytes, numBytes, entry.data);
}

const juce::uint8* MidiInbox::takeBytes (const Entry& entry) noexcept
{
    if (entry.numBytes <= 3)
        return entry.data;

    auto* next = longMessage.data();
    longFifo.read (entry.numBytes).forEach ([&] (int index) { *next++ = longBytes[(size_t) index]; });
    return longMessage.data();
}

void MidiInbox::clear() noexcept
{
    lastBlockMs = juce::Time::getMillisecondCounterHiRes();
    fifo.read (fifo.getNumReady()).forEach ([this] (int index) { takeBytes (entries[(size_t) index]); });
}

void MidiInbox::takeBlock (juce::MidiBuffer& destination, int numSamples, double sampleRate) noexcept
{
    const auto startMs = std::exchange (lastBlockMs, juce::Time::getMillisecondCounterHiRes());
    int earliest = 0;

    fifo.read (fifo.getNumReady()).forEach ([&] (int index)
    {
        const auto& entry = entries[(size_t) index];
        const auto position = (int) juce::jlimit (0.0, numSamples - 1.0, (entry.timeMs - startMs) * sampleRate / 1000.0);

        earliest = juce::jmax (earliest, position); // a note-off never overtakes its note-on
        destination.addEvent (takeBytes (entry), entry.numBytes, earliest);
    });
}
