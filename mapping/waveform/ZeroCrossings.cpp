#include "mapping/waveform/ZeroCrossings.h"

int ZeroCrossings::findZeroCrossing (const juce::AudioBuffer<float>& sound, int start, int direction)
{
    constexpr int shortestSound = 8, longestSearch = 2048;
    const auto length = sound.getNumSamples();

    if (length < shortestSound)
        return start;

    const auto* frames = sound.getReadPointer (0);
    const auto startsBelow = frames[juce::jlimit (0, length - 1, start)] < 0.0f;

    for (int distance = 1; distance < juce::jmin (length / 4, longestSearch); ++distance)
    {
        const auto candidate = start + distance * direction;

        if (! juce::isPositiveAndBelow (candidate, length))
            break;

        if ((frames[candidate] < 0.0f) != startsBelow)
            return candidate;
    }

    return start;
}

int ZeroCrossings::findNearest (const juce::AudioBuffer<float>& sound, int frame)
{
    const auto later = findZeroCrossing (sound, frame, 1), earlier = findZeroCrossing (sound, frame, -1);

    if (later == frame || earlier == frame) // a search that found nothing isn't the nearer one
        return later == frame ? earlier : later;

    return later - frame < frame - earlier ? later : earlier;
}

juce::Range<int> ZeroCrossings::findLoop (const juce::AudioBuffer<float>& sound)
{
    const auto margin = sound.getNumSamples() / 10;
    const juce::Range rough (margin, sound.getNumSamples() - margin);

    if (rough.isEmpty())
        return rough;

    const auto isBelow = [&sound] (int frame) { return sound.getSample (0, frame) < 0.0f; };
    const auto start = findZeroCrossing (sound, rough.getStart(), 1);
    auto lastFrame = findZeroCrossing (sound, rough.getEnd() - 1, -1);

    // Where a rise meets a fall the sound turns over, which is heard at each round
    if (isBelow (lastFrame) == isBelow (start))
        lastFrame = findZeroCrossing (sound, lastFrame, -1);

    return start < lastFrame ? juce::Range (start, lastFrame + 1) : rough;
}
