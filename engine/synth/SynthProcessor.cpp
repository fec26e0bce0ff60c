/*
 * Renders a pool of notes, one for each slot of the allocator. In a block, the arpeggiators pass
 * the keys on to the allocator, which answers through startNote and the other NotePlayer methods,
 * while the lambda adds the notes to one stretch of the buffer after another.
 */
#include "engine/synth/SynthProcessor.h"

#include "engine/synth/Wavetables.h"

SynthProcessor::SynthProcessor (const LayerArpeggiators& layerArpeggiators)
    : notes (voices::NoteAllocator::numSlots), arpeggiators (layerArpeggiators)
{
    Wavetables::get(); // not first on the audio thread
}

void SynthProcessor::prepare (double sampleRate, int maximumBlockSize)
{
    for (auto& note : notes)
        note.prepare (sampleRate);

    lfos.prepare (sampleRate, maximumBlockSize);
    allocator.silence();
}

bool SynthProcessor::isSounding() const noexcept
{
    // A note at level 0 still counts, since only a level below 0 means that it has ended.
    return std::any_of (notes.begin(), notes.end(), [] (const SynthNote& note) { return note.getLevel() >= 0.0f; });
}

void SynthProcessor::processBlock (juce::AudioBuffer<float>& buffer, const juce::MidiBuffer& midi,
                                   EngineSnapshot* newSnapshot, const voices::PresetControls& controls) noexcept
{
    // Comes before play, because startNote and isUpToDate read this member.
    snapshot = newSnapshot;

    const auto numSamples = buffer.getNumSamples();
    const auto settings = snapshot != nullptr ? voices::VoiceSettings::read (*snapshot->preset) : voices::VoiceSettings();

    if (snapshot != nullptr)
        lfos.process (*snapshot, controls.getClock(), numSamples);

    arpeggiators.play (midi, numSamples, allocator, settings, [&] (int start, int end)
    {
        for (auto& note : notes)
            note.process (buffer, start, end - start, controls, lfos);
    });
}

void SynthProcessor::startNote (int slot, const voices::Note& note)
{
    if (snapshot != nullptr)
        notes[(size_t) slot].start (note, *snapshot, arpeggiators);
}
