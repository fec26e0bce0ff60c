#pragma once

/** Plays the plug-in that is tried out in the Playground, on top of the instrument. */
class PlaygroundEngine
{
public:
    void prepareToPlay (double /*sampleRate*/, int /*blockSize*/) {}
    void releaseResources() {}

    /** Audio thread. */
    void processBlock (juce::AudioBuffer<float>&, const juce::MidiBuffer&) noexcept {}
};
