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
    const juce::Range found (findZeroCrossing (sound, rough.getStart(), 1), findZeroCrossing (sound, rough.getEnd(), -1));
    return found.isEmpty() ? rough : found;
}
