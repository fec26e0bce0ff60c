#include "engine/sampler/SampleRoom.h"

#include "services/SystemMemory.h"

namespace
{
    constexpr int waitMs = 50;
    constexpr double longestWaitMs = 5000.0;

    /** For the program or the host, and for the system. */
    juce::int64 getSpareBytes()    { return (juce::int64) juce::jmin (512, juce::SystemStats::getMemorySizeInMegabytes() / 8) << 20; }
}

void SampleRoom::measureAgain()
{
    const std::scoped_lock lock (mutex);
    room = 0;
    waitedMs = 0.0;
    hasReturnedFreed = false;
}

bool SampleRoom::take (juce::int64 numBytes, const std::atomic<bool>& cancelled)
{
    std::unique_lock lock (mutex);

    for (;;)
    {
        if (room < numBytes)
            room = getAvailableMemory() - getSpareBytes() - beingFilled;

        if (room >= numBytes)
        {
            room -= numBytes;
            beingFilled += numBytes;
            return true;
        }

        if (! std::exchange (hasReturnedFreed, true))
        {
            returnFreedMemory();
            continue;
        }

        if (cancelled || ! isGrowing || waitedMs >= longestWaitMs)
            return false;

        const auto start = juce::Time::getMillisecondCounterHiRes();
        lock.unlock(); // the others go on, and tell what they have filled
        juce::Thread::sleep (waitMs);
        lock.lock();

        const auto now = juce::Time::getMillisecondCounterHiRes();
        waitedMs += now - juce::jlimit (start, now, waitedUntil);
        waitedUntil = now;
        hasReturnedFreed = false;
    }
}

void SampleRoom::fill (juce::int64 numBytes)
{
    const std::scoped_lock lock (mutex);
    beingFilled -= numBytes;
}
