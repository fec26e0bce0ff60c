/*
 * Feeds key and pedal events to a NoteAllocator and watches what it asks of its NotePlayer. The
 * player here makes no sound: it writes each start, move, release and fade into a list and keeps a
 * made-up level for each slot, which the allocator can ask for. A table compares complete lists
 * for short scripts, a second test looks at the glide of the note passed last, and a third plays
 * at random and expects silence at the end. Released notes keep sounding until finishReleasedNotes
 * is called, which the table never does.
 */
#include "engine/voices/NoteAllocator.h"

using voices::VoiceSettings;

class NoteAllocatorTests final : public juce::UnitTest
{
public:
    NoteAllocatorTests() : UnitTest ("Note allocation", "engine") {}

    void runTest() override
    {
        beginTest ("which notes sound");

        struct Case
        {
            const char* what;
            VoiceSettings::Mode mode;
            int numVoices;
            // Separated by spaces. L and N change the settings or the player and reach the
            // allocator with the next key.
            const char* events; // +60 key down, -60 key up, P and p pedal down and up, ! all notes off, L legato from now on, N new preset
            // The number after each letter is the key that the slot played when the call came.
            const char* calls;  // s start, r release, f fade, m move with a fresh envelope, l move without
        };

        constexpr auto mono = VoiceSettings::Mode::mono, poly = VoiceSettings::Mode::poly, legato = VoiceSettings::Mode::legato;

        // In "oldest held note goes" the third key finds both voices taken, so 60 fades before 67
        // starts, and letting go of 60 later causes no call. In "mono returns from a key without a
        // sound" key 100 leaves its slot silent, so going back to 60 is a start and not a move.
        for (const auto& c : { Case { "chord", poly, 8, "+60 +64 -60 -64", "s60 s64 r60 r64" },
                               Case { "same key again", poly, 8, "+60 +60 -60 -60", "s60 r60 s60 r60" },
                               Case { "oldest held note goes", poly, 2, "+60 +64 +67 -60", "s60 s64 f60 s67" },
                               Case { "released notes go first", poly, 2, "+60 +64 -64 +67", "s60 s64 r64 f64 s67" },
                               Case { "pedal", poly, 8, "+60 P -60 +62 p -62", "s60 s62 r60 r62" },
                               Case { "pedal and the same key again", poly, 8, "P +60 -60 +60 p -60", "s60 r60 s60 r60" },
                               Case { "all notes off", poly, 8, "P +60 +62 -60 ! p -62", "s60 s62 r60 r62" },
                               Case { "mono returns to the last key held", mono, 8, "+60 +64 +67 -64 -67 -60", "s60 m64 m67 m60 r60" },
                               Case { "mono reuses the note that fades away", mono, 8, "+60 -60 +64", "s60 r60 m64" },
                               Case { "legato runs on while a key is held", legato, 8, "+60 +64 -64 -60 +62", "s60 l64 l60 r60 m62" },
                               Case { "legato begun while a note fades away", poly, 8, "+60 +64 -64 L +67", "s60 s64 r64 r60 m67" },
                               Case { "mono returns from a key without a sound", mono, 8, "+60 +100 -100 -60", "s60 m100 s60 r60" },
                               Case { "a new preset is heard with the next key", legato, 8, "+60 N +64 +67 -67", "s60 f60 s64 l67 l64" },
                               Case { "mono with pedal", mono, 8, "P +60 -60 +64 -64 p", "s60 m64 r64" } })
        {
            // A fresh player and allocator for each case, so no held key or pedal carries over.
            Player player;
            voices::NoteAllocator allocator (player);
            VoiceSettings settings { c.mode, c.numVoices, 0.0f };

            for (const auto& event : juce::StringArray::fromTokens (c.events, false))
            {
                // Drops the sign. For the events without a number this gives 0, which isn't used.
                const auto key = event.substring (1).getIntValue();

                if (event == "L")
                {
                    settings.mode = legato;
                    continue;
                }

                if (event == "N")
                {
                    // A slot that sounds has a level of 0 or more and so counts as outdated, a
                    // silent one holds -1 and doesn't. In the case with N, key 64 can't take over
                    // the slot of 60: that one fades, and a new one starts.
                    player.outdated = player.levels;
                    continue;
                }

                // What is none of the first four counts as key up, so a mistyped event would pass
                // as one.
                play (allocator, settings, event == "P" ? juce::MidiMessage::controllerEvent (1, 64, 127)
                                         : event == "p" ? juce::MidiMessage::controllerEvent (1, 64, 0)
                                         : event == "!" ? juce::MidiMessage::allNotesOff (1)
                                         : event[0] == '+' ? juce::MidiMessage::noteOn (1, key, 1.0f)
                                                           : juce::MidiMessage::noteOff (1, key));
            }

            // The whole list is compared, so a call too many or in another order fails as well.
            expectEquals (player.calls.joinIntoString (" "), juce::String (c.calls), c.what);
        }

        beginTest ("glides start at the right key");
        {
            Player player;
            voices::NoteAllocator allocator (player);
            const VoiceSettings settings { legato, 8, 0.5f };
            play (allocator, settings, juce::MidiMessage::noteOn (1, 60, 1.0f));
            // The first note has no key before it to glide from, even though a glide of 0.5 s is
            // set.
            expectEquals (player.last.glideSeconds, 0.0f);
            play (allocator, settings, juce::MidiMessage::noteOn (1, 67, 1.0f));
            expectEquals (player.last.glideFrom, 60.0f);
            expectEquals (player.last.glideSeconds, 0.5f);

            const VoiceSettings polyGlide { poly, 8, 0.5f }; // two layers play one arpeggio, each on its own line

            for (const auto key : { 48, 55 })
                for (const auto line : { 0, 1 })
                    allocator.noteOn (polyGlide, line, 1, key, key, 1.0f);

            expectEquals (player.last.glideFrom, 48.0f);
        }

        beginTest ("a thousand random events leave no note on");
        {
            auto random = getRandom();
            Player player;
            voices::NoteAllocator allocator (player);
            VoiceSettings settings;

            for (int i = 0; i < 1000; ++i)
            {
                // Mode and number of voices change before each event, also while notes are held,
                // so the allocator must cope with notes begun under other settings.
                settings.mode = (VoiceSettings::Mode) random.nextInt (3);
                settings.numVoices = 1 + random.nextInt (32);
                // The keys end at 89, below the 100 from which the player pretends to have no
                // sample.
                const auto channel = 1 + random.nextInt (2), key = 50 + random.nextInt (40);
                const auto kind = random.nextInt (10);
                // One event in ten moves the pedal, five press a key and four let one go, so notes
                // tend to pile up.
                play (allocator, settings, kind == 0 ? juce::MidiMessage::controllerEvent (channel, 64, random.nextInt (128))
                                         : kind < 6 ? juce::MidiMessage::noteOn (channel, key, 0.5f)
                                                    : juce::MidiMessage::noteOff (channel, key));
                // Frees the slots released or faded by this event before the next one comes.
                player.finishReleasedNotes();
            }

            play (allocator, settings, juce::MidiMessage::controllerEvent (1, 64, 0));

            // Every key that could have been pressed goes up on both channels, whether it is down
            // or not.
            for (int channel = 1; channel <= 2; ++channel)
                for (int key = 50; key < 90; ++key)
                    play (allocator, settings, juce::MidiMessage::noteOff (channel, key));

            player.finishReleasedNotes();

            // Below zero means silent; a held note would still stand at 1.
            for (const auto level : player.levels)
                expectLessThan (level, 0.0f);
        }
    }

private:
    // Stands in for the sound. A level of 1 is a held note, 0.5 one that was released or is
    // fading, and -1 an empty slot.
    struct Player final : public voices::NotePlayer
    {
        Player()    { levels.fill (-1.0f); outdated.fill (-1.0f); }

        void startNote (int slot, const voices::Note& note) override              { take (slot, note, "s"); }
        // Anything below zero in outdated means that the slot has nothing from an older preset.
        bool isUpToDate (int slot) const override                                 { return outdated[(size_t) slot] < 0.0f; }
        void moveNote (int slot, const voices::Note& note, bool restart) override { take (slot, note, restart ? "m" : "l"); }
        void releaseNote (int slot) override                                      { end (slot, "r"); }
        void fadeNote (int slot) override                                         { end (slot, "f"); }
        float getNoteLevel (int slot) const override                              { return levels[(size_t) slot]; }

        // Starts and moves end up here alike: the slot gets the new key and counts as up to date
        // from now on.
        void take (int slot, const voices::Note& note, const char* call)
        {
            last = note;
            keys[(size_t) slot] = note.key;
            levels[(size_t) slot] = note.key < 100 ? 1.0f : -1.0f; // as if the highest keys had no sample
            outdated[(size_t) slot] = -1.0f;
            calls.add (call + juce::String (note.key));
        }

        void end (int slot, const char* call)
        {
            levels[(size_t) slot] = 0.5f;
            // A release or fade names just the slot, so the key comes from what take stored there.
            calls.add (call + juce::String (keys[(size_t) slot]));
        }

        // Acts as if all the time needed for fading had passed: 0.5 becomes -1, held notes at 1
        // stay.
        void finishReleasedNotes()
        {
            for (auto& level : levels)
                level = level < 1.0f ? -1.0f : level;
        }

        std::array<float, voices::NoteAllocator::numSlots> levels, outdated;
        std::array<int, voices::NoteAllocator::numSlots> keys {};
        juce::StringArray calls;
        voices::Note last;
    };

    static void play (voices::NoteAllocator& allocator, const VoiceSettings& settings, const juce::MidiMessage& message)
    {
        // The bytes still belong to the message, which lives until this call returns.
        allocator.handle ({ message.getRawData(), message.getRawDataSize(), 0 }, settings);
    }
};

static NoteAllocatorTests noteAllocatorTests;
