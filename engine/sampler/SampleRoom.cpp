#include "engine/sampler/SampleRoom.h"

#include "services/SystemMemory.h"

namespace
{
    constexpr int mostWaits = 100, waitMs = 50;

    /** For the program or the host, and for the system. */
    juce::int64 getSpareBytes()    { return (juce::int64) juce::jmin (512, juce::SystemStats::getMemorySizeInMegabytes() / 8) << 20; }
}

void SampleRoom::measureAgain()
{
    const std::scoped_lock lock (mutex);
    room = 0;
    numWaits = 0;
    hasReturnedFreed = false;
}

bool SampleRoom::take (juce::int64 numBytes, const std::atomic<bool>& cancelled)
{
    const std::scoped_lock lock (mutex);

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

        if (cancelled || ! isGrowing || ++numWaits > mostWaits)
            return false;

        juce::Thread::sleep (waitMs);
        hasReturnedFreed = false;
    }
}

void SampleRoom::fill (juce::int64 numBytes)
{
    const std::scoped_lock lock (mutex);
    beingFilled -= numBytes;
}
