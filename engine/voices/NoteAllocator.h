#pragma once

#include <array>

#include <juce_audio_basics/juce_audio_basics.h>

#include "engine/voices/VoiceSettings.h"

class LayerValues;

namespace voices
{
    /** A note as a generator shall play it. */
    struct Note
    {
        int key = 60, channel = 1;
        int playedKey = 60;         // key ranges go by this one; an arpeggiator may have added octaves to it
        float velocity = 1.0f;      // 0..1

        /** Notes of different lines don't know each other: 0 holds the keys as played (or the preset's arpeggio), further
            ones the arpeggios of single layers. */
        int line = 0;

        float glideFrom = 60.0f;    // the key at which the pitch starts; without glide the note's own
        float glideSeconds = 0.0f;
    };

    /** What sampler and synthesiser do with the notes that NoteAllocator deals out. A slot holds one note, however many
        samples or oscillators sound for it. All calls come on the audio thread. */
    class NotePlayer
    {
    public:
        virtual ~NotePlayer() = default;

        /** The slot is silent when this comes. */
        virtual void startNote (int slot, const Note&) = 0;

        /** False when the slot's note began with another preset or structure than a new one would: it stays on its key. */
        virtual bool isUpToDate (int slot) const = 0;

        /** Mono modes: the slot's note goes over to another key. The envelope starts again from its present level, or
            runs on when restart is false. */
        virtual void moveNote (int slot, const Note&, bool restart) = 0;

        virtual void releaseNote (int slot) = 0;

        /** The slot's note goes on without this layer. */
        virtual void releaseLayer (int /*slot*/, const LayerValues*) {}

        /** Ends the note within Envelope::stealSeconds. */
        virtual void fadeNote (int slot) = 0;

        /** How loud the slot's note is; below 0 when it has ended and the slot is free. */
        virtual float getNoteLevel (int slot) const = 0;
    };

    /** Decides which notes sound: polyphony, mono and legato playing, the sustain pedal, and which note goes when there
        are too many. Stolen notes fade out in slots of their own while the new note starts on time. */
    class NoteAllocator
    {
    public:
        static constexpr int numSlots = 64; // at most 32 notes that count, the others fade out
        static constexpr int numLines = 17;

        explicit NoteAllocator (NotePlayer&);

        /** Takes one MIDI event: notes, sustain pedal, "all notes off", "all sound off", "reset controllers".
            A key pressure right before a note-on of the same key tells the key that was played for it (see Arpeggiator). */
        void handle (const juce::MidiMessageMetadata&, const VoiceSettings&, int line = 0) noexcept;

        void noteOn (const VoiceSettings&, int line, int channel, int key, int playedKey, float velocity) noexcept;
        void noteOff (const VoiceSettings&, int line, int channel, int key) noexcept;

        /** Acts on line 0; arpeggiators hold their keys themselves. */
        void setPedal (const VoiceSettings&, bool isDown) noexcept;

        /** Key up for all notes of a line, or of all lines. */
        void releaseAll (int line = -1) noexcept;

        /** The notes of line 0 go on without this layer: it has a line of its own now. */
        void releaseLayer (const LayerValues*) noexcept;

        /** Fades out all notes and forgets keys and pedal. */
        void silence() noexcept;

    private:
        struct Slot
        {
            Note note;
            juce::uint32 order = 0;             // of starting
            bool held = false, fading = false;
        };

        struct Key
        {
            int line, channel, key, playedKey;
            float velocity;
            bool down; // else only the pedal holds it

            bool isSame (int otherLine, int otherChannel, int otherKey) const noexcept
            {
                return line == otherLine && channel == otherChannel && key == otherKey;
            }
        };

        void startNote (const VoiceSettings&, const Key&, bool mayGlide) noexcept;
        void playAlone (const VoiceSettings&, const Key&, bool overlaps) noexcept;
        void keyEnded (const VoiceSettings&, const Key&) noexcept;
        void makeRoom (int line, int numVoices) noexcept;
        void releaseSlot (int slot) noexcept;
        void fadeSlot (int slot) noexcept;
        bool isSounding (int slot) const noexcept;
        int findSoloSlot (int line) const noexcept;
        const Key* findLastKey (int line) const noexcept;

        NotePlayer& player;
        std::array<Slot, numSlots> slots;
        std::array<Key, 256> keys;              // held ones, in order of pressing
        int numKeys = 0;
        juce::uint32 numStarted = 0;
        std::array<int, numLines> lastKeysStarted; // where glides begin; -1: none yet
        bool pedalDown = false;
        int pressedKey = -1, pressure = 0; // the event before this one
    };
}
