#pragma once

/** Compares what a device has played with the time that has passed meanwhile. */
class PlaybackClock
{
public:
    /** Whenever a device starts. */
    void start (double newSampleRate)
    {
        sampleRate = newSampleRate;
        hasStarted = true;
    }

    /** Audio thread. */
    void add (int numSamples) noexcept    { numPlayed += (juce::uint32) numSamples; }

    enum class Pace { unknown, right, wrong };

    /** To be called often, always on the same thread. Only a pace that is far off is wrong: buffers fill at once, and a busy
        machine drops blocks.
    */
    Pace measure (juce::uint32 nowMs)
    {
        constexpr double periodSeconds = 2.0, tolerance = 4.0;

        const auto numNow = numPlayed.load();
        const auto seconds = (nowMs - sinceMs) / 1000.0;
        const auto played = (numNow - numPlayedBefore) / sampleRate;
        const auto isFresh = hasStarted.exchange (false);

        if (! isFresh && seconds < periodSeconds && played < periodSeconds * tolerance) // more is wrong already
            return Pace::unknown;

        numPlayedBefore = numNow;
        sinceMs = nowMs;

        if (isFresh)
            return Pace::unknown;

        return played > seconds / tolerance && played < juce::jmax (seconds, periodSeconds) * tolerance ? Pace::right : Pace::wrong;
    }

private:
    std::atomic<double> sampleRate { 44100.0 };
    std::atomic<juce::uint32> numPlayed { 0 };
    std::atomic<bool> hasStarted { true };
    juce::uint32 numPlayedBefore = 0, sinceMs = 0;
};
