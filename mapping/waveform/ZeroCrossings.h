#pragma once

/** Finds places where the first channel changes its sign: a loop between two of them doesn't click.
    A result is the first frame on the other side; where none is near, the frame that the search began at. */
namespace ZeroCrossings
{
    /** The direction is 1 or -1. */
    int findZeroCrossing (const juce::AudioBuffer<float>&, int start, int direction);

    /** Of two that are equally near, the earlier. */
    int findNearest (const juce::AudioBuffer<float>&, int frame);

    /** From about a tenth of the length to about nine tenths. */
    juce::Range<int> findLoop (const juce::AudioBuffer<float>&);
}
