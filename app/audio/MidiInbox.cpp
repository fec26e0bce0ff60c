#include "app/audio/MidiInbox.h"

void MidiInbox::add (const juce::MidiMessage& message)
{
    if (message.getRawDataSize() > 3)
        return;

    const juce::SpinLock::ScopedLockType lock (writers);
    const auto scope = fifo.write (1);

    if (scope.blockSize1 == 0)
        return;

    auto& entry = entries[(size_t) scope.startIndex1];
    entry.numBytes = message.getRawDataSize();
    std::copy_n (message.getRawData(), entry.numBytes, entry.data);
    entry.timeMs = juce::Time::getMillisecondCounterHiRes();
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
        destination.addEvent (entry.data, entry.numBytes, earliest);
    });
}
