#pragma once

#include <array>

#include "engine/Arpeggiator.h"
#include "engine/EngineSnapshot.h"
#include "engine/voices/NoteAllocator.h"

/** The arpeggiators of single layers. Such a layer plays the keys as played through its own, on a line of notes of its own. */
class LayerArpeggiators
{
public:
    void prepare (double sampleRate, int blockSize);
    void reset() noexcept;

    /** Audio thread, before the generators. Runs the arpeggiator of each layer that has one switched on. Without a
        snapshot none runs, and all layers play the same notes. One that is switched on takes over the keys that are held.
        One that is switched off leaves them sounding, unless the common notes are an arpeggio, which its layer joins. */
    void process (const EngineSnapshot*, const juce::MidiBuffer& keys, int numSamples, bool hasCommonArpeggio = false) noexcept;

    /** Audio thread. Takes a generator through the block: gives each note of every line to the allocator at its sample and
        calls render (int startSample, int endSample) in between. Line 0 plays the common notes. */
    template <typename Render>
    void play (const juce::MidiBuffer& commonNotes, int numSamples, voices::NoteAllocator&,
               const voices::VoiceSettings&, Render&&) const noexcept;

    /** Whether the layer sounds for a note of this line. Line 0 is what all layers without an arpeggiator play. */
    bool plays (const EngineSnapshot::Layer&, int line) const noexcept;

private:
    static constexpr int numLines = voices::NoteAllocator::numLines - 1; // layers beyond that play without

    struct Line
    {
        const LayerValues* layer = nullptr; // to recognise it by; null when the place is free
        Arpeggiator arpeggiator;
        juce::MidiBuffer notes;   // of the present block
        bool isRunning = false;   // else it only plays out the keys that were held when it was switched off
        bool isWanted = false, hasBegun = false, hasEnded = false;
    };

    void clearNotes() noexcept;
    void run (const EngineSnapshot::Layer&, const PresetValues& module, const juce::MidiBuffer& keys, int numSamples) noexcept;
    Line* find (const LayerValues*) noexcept;
    void takeKeysInRange (const juce::MidiBuffer& keys, const LayerValues&) noexcept;

    std::array<Line, numLines> lines;
    Arpeggiator keyboard; // never plays: it knows the keys that were held before this block
    juce::MidiBuffer keysInRange;
    double rate = 44100.0;
    int maximumBlockSize = 512;
};

template <typename Render>
void LayerArpeggiators::play (const juce::MidiBuffer& commonNotes, int numSamples, voices::NoteAllocator& allocator,
                              const voices::VoiceSettings& settings, Render&& render) const noexcept
{
    struct Stream
    {
        juce::MidiBufferIterator next, end;
        int line;
    };

    std::array<Stream, numLines + 1> streams;
    int numStreams = 0;
    streams[(size_t) numStreams++] = { commonNotes.cbegin(), commonNotes.cend(), 0 };

    for (int i = 0; i < numLines; ++i)
    {
        const auto& line = lines[(size_t) i];

        if (line.hasBegun)
            allocator.releaseLayer (line.layer);

        if (line.hasEnded)
            allocator.releaseAll (i + 1);

        if (! line.notes.isEmpty())
            streams[(size_t) numStreams++] = { line.notes.cbegin(), line.notes.cend(), i + 1 };
    }

    for (int start = 0; start < numSamples;)
    {
        auto end = numSamples;

        for (int i = 0; i < numStreams; ++i)
        {
            auto& stream = streams[(size_t) i];

            for (; stream.next != stream.end && (*stream.next).samplePosition <= start; ++stream.next)
                allocator.handle (*stream.next, settings, stream.line);

            if (stream.next != stream.end)
                end = juce::jmin (end, (*stream.next).samplePosition);
        }

        render (start, end);
        start = end;
    }
}
