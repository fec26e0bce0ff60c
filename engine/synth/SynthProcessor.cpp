#include "engine/synth/SynthProcessor.h"

#include "engine/synth/Wavetables.h"

SynthProcessor::SynthProcessor() : notes (voices::NoteAllocator::numSlots)
{
    Wavetables::get(); // not first on the audio thread
}

void SynthProcessor::prepare (double sampleRate, int maximumBlockSize)
{
    for (auto& note : notes)
        note.prepare (sampleRate);

    lfos.prepare (sampleRate, maximumBlockSize);
    arpeggiators.prepare (sampleRate, maximumBlockSize);
    allocator.silence();
}

void SynthProcessor::silence() noexcept
{
    allocator.silence();
    arpeggiators.reset();
}

bool SynthProcessor::isSounding() const noexcept
{
    return std::any_of (notes.begin(), notes.end(), [] (const SynthNote& note) { return note.getLevel() >= 0.0f; });
}

void SynthProcessor::playLayerArpeggiators (const EngineSnapshot& structure, const juce::MidiBuffer& keys, int numSamples) noexcept
{
    arpeggiators.process (structure, keys, numSamples);
}

void SynthProcessor::processBlock (juce::AudioBuffer<float>& buffer, const juce::MidiBuffer& midi,
                                   EngineSnapshot* newSnapshot, const voices::PresetControls& controls) noexcept
{
    snapshot = newSnapshot;

    const auto numSamples = buffer.getNumSamples();
    const auto settings = snapshot != nullptr ? voices::VoiceSettings::read (*snapshot->preset) : voices::VoiceSettings();

    if (snapshot != nullptr)
        lfos.process (*snapshot, controls.getClock(), numSamples);

    struct Stream
    {
        juce::MidiBufferIterator next, end;
        int line;
    };

    std::array<Stream, LayerArpeggiators::numLines + 1> streams;
    int numStreams = 0;
    streams[(size_t) numStreams++] = { midi.cbegin(), midi.cend(), 0 };

    for (int line = 1; line <= LayerArpeggiators::numLines; ++line)
    {
        const auto& layer = arpeggiators.getLine (line);

        if (layer.hasEnded)
            allocator.releaseAll (line);

        if (! layer.notes.isEmpty())
            streams[(size_t) numStreams++] = { layer.notes.cbegin(), layer.notes.cend(), line };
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

        for (auto& note : notes)
            note.process (buffer, start, end - start, controls, lfos);

        start = end;
    }

    arpeggiators.clearNotes();
}

void SynthProcessor::startNote (int slot, const voices::Note& note)
{
    if (snapshot != nullptr)
        notes[(size_t) slot].start (note, *snapshot, arpeggiators, random);
}
