#pragma once

/** Lets several threads read sounds for as long as memory lasts, with something left over for everything else. Any thread. */
class SampleRoom
{
public:
    /** Before new sounds are read. */
    void measureAgain();

    /** For a sound that is going to be read. False when it doesn't fit. */
    bool take (juce::int64 numBytes, const std::atomic<bool>& cancelled);

    /** Once that sound is in memory: from then on the system counts it as well. */
    void fill (juce::int64 numBytes);

    /** True while sounds that were played before still go away: a new one that doesn't fit waits for their room. */
    std::atomic<bool> isGrowing { false };

private:
    std::mutex mutex;
    juce::int64 room = 0, beingFilled = 0;
    bool hasReturnedFreed = false;
    double waitedMs = 0.0, waitedUntil = 0.0; // by any thread; several that wait at once count as one
};
