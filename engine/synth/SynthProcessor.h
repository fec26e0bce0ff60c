#pragma once

#include "engine/synth/SynthNote.h"

/** Plays the oscillators of the selected preset: its own and those of its layers. */
class SynthProcessor final : private voices::NotePlayer
{
public:
    explicit SynthProcessor (const LayerArpeggiators&);

    /** No block may run meanwhile. */
    void prepare (double sampleRate, int maximumBlockSize);

    /** Audio thread. Adds to the first two channels. All other layers play these notes: the keys, or what the preset's
        arpeggiator made of them. Without a snapshot no note starts. */
    void processBlock (juce::AudioBuffer<float>&, const juce::MidiBuffer& notes, EngineSnapshot*, const voices::PresetControls&) noexcept;

    /** Audio thread: fades out all notes and forgets keys and pedal. */
    void silence() noexcept    { allocator.silence(); }

    /** Audio thread, while nothing sounds: the LFOs of the layers begin anew. */
    void restart() noexcept    { lfos.restart(); }

    bool isSounding() const noexcept;

private:
    void startNote (int slot, const voices::Note&) override;
    bool isUpToDate (int slot) const override                                   { return notes[(size_t) slot].playsFrom (snapshot); }
    void moveNote (int slot, const voices::Note& note, bool restart) override   { notes[(size_t) slot].moveTo (note, restart); }
    void releaseNote (int slot) override                                        { notes[(size_t) slot].release(); }
    void releaseLayer (int slot, const LayerValues* layer) override             { notes[(size_t) slot].releaseLayer (layer); }
    void fadeNote (int slot) override                                           { notes[(size_t) slot].fadeOut(); }
    float getNoteLevel (int slot) const override                                { return notes[(size_t) slot].getLevel(); }

    EngineSnapshot* snapshot = nullptr; // of the present block
    std::vector<SynthNote> notes;
    voices::NoteAllocator allocator { *this };
    const LayerArpeggiators& arpeggiators;
    ModuleLfos lfos;
};
