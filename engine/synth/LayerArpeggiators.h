#pragma once

#include <array>

#include "engine/Arpeggiator.h"
#include "engine/EngineSnapshot.h"

/** The arpeggiators of single layers. Such a layer plays the keys as played through its own, on a line of notes of its own. */
class LayerArpeggiators
{
public:
    void prepare (double sampleRate, int blockSize);
    void reset() noexcept;

    /** Audio thread. Runs the arpeggiator of each layer that has one switched on. */
    void process (const EngineSnapshot&, const juce::MidiBuffer& keys, int numSamples) noexcept;

    /** Audio thread: the notes of this block have been played. */
    void clearNotes() noexcept;

    /** 0 for a layer that plays what all others play. */
    int getLine (const EngineSnapshot::Layer&) const noexcept;

    struct Line
    {
        const PresetValues* module = nullptr; // to recognise it by; null when the place is free
        Arpeggiator arpeggiator;
        juce::MidiBuffer notes;   // of the present block
        bool isWanted = false, hasEnded = false;
    };

    static constexpr int numLines = 16; // layers beyond that play without

    /** Lines count from 1. One that has ended in this block must be released. */
    const Line& getLine (int number) const noexcept    { return lines[(size_t) number - 1]; }

private:
    Line* find (const PresetValues*) noexcept;
    void takeKeysInRange (const juce::MidiBuffer& keys, const LayerValues&) noexcept;

    std::array<Line, numLines> lines;
    juce::MidiBuffer keysInRange;
    double rate = 44100.0;
    int maximumBlockSize = 512;
};
