#include "engine/ArpeggiatorSettings.h"
#include "model/instrument/PresetValues.h"

class ArpeggiatorTests final : public juce::UnitTest
{
public:
    ArpeggiatorTests() : UnitTest ("Arpeggiator", "engine") {}

    using Mode = Arpeggiator::Mode;
    using Pattern = Arpeggiator::Pattern;

    void runTest() override
    {
        testOrder();
        testTiming();
        testKeys();
    }

private:
    static constexpr double sampleRate = 48000.0;

    static Arpeggiator::Settings makeSettings (Mode mode = Mode::up, int octaves = 1, Pattern pattern = Pattern::forward, int steps = 8)
    {
        Arpeggiator::Settings settings;
        settings.enabled = true;
        settings.mode = mode;
        settings.octaves = octaves;
        settings.pattern = pattern;
        settings.steps = steps;
        settings.speed = 7.0f; // a step is no whole number of samples
        return settings;
    }

    static juce::MidiBuffer play (Arpeggiator& arpeggiator, const juce::MidiBuffer& events, int numSamples, int blockSize = 512)
    {
        juce::MidiBuffer all;

        for (int start = 0; start < numSamples; start += blockSize)
        {
            const auto length = juce::jmin (blockSize, numSamples - start);
            juce::MidiBuffer input, output;
            input.addEvents (events, start, length, -start);
            arpeggiator.process (input, output, length);
            all.addEvents (output, 0, length, start);
        }

        return all;
    }

    static juce::MidiBuffer press (std::initializer_list<int> keys, int position = 0)
    {
        juce::MidiBuffer events;

        for (const auto key : keys)
            events.addEvent (juce::MidiMessage::noteOn (1, key, (juce::uint8) 100), position);

        return events;
    }

    /** Notes as "60", their ends as "-60", and where they stand if asked for. */
    static juce::String describe (const juce::MidiBuffer& events, bool withEnds, bool withPositions)
    {
        juce::StringArray texts;

        for (const auto event : events)
        {
            const auto message = event.getMessage();

            if (message.isNoteOn() || (withEnds && message.isNoteOff()))
                texts.add ((message.isNoteOff() ? "-" : "") + juce::String (message.getNoteNumber())
                            + (withPositions ? "@" + juce::String (event.samplePosition) : ""));
        }

        return texts.joinIntoString (" ");
    }

    void testOrder()
    {
        beginTest ("mode, octaves, pattern and steps decide the order");

        struct Case { Mode mode; int octaves; Pattern pattern; int steps; const char* notes; };

        for (const auto& c : { Case { Mode::up,     1, Pattern::forward,   8,  "60 64 67 60 64 67 60 64 60 64" },
                               Case { Mode::up,     1, Pattern::forward,   16, "60 64 67 60 64 67 60 64 67 60" },
                               Case { Mode::up,     2, Pattern::forward,   16, "60 64 67 72 76 79 60 64 67 72" },
                               Case { Mode::down,   2, Pattern::forward,   16, "79 76 72 67 64 60 79 76 72 67" },
                               Case { Mode::upDown, 1, Pattern::forward,   16, "60 64 67 64 60 64 67 64 60 64" },
                               Case { Mode::downUp, 1, Pattern::forward,   16, "67 64 60 64 67 64 60 64 67 64" },
                               Case { Mode::up,     1, Pattern::reverse,   16, "67 64 60 67 64 60 67 64 60 67" },
                               Case { Mode::up,     1, Pattern::alternate, 16, "60 64 67 67 64 60 60 64 67 67" },
                               Case { Mode::up,     1, Pattern::forward,   2,  "60 64 60 64 60 64 60 64 60 64" },
                               Case { Mode::up,     1, Pattern::alternate, 2,  "60 64 67 64 60 64 67 64 60 64" },
                               Case { Mode::up,     1, Pattern::forward,   1,  "60 60 60 60 60 60 60 60 60 60" } })
        {
            Arpeggiator arpeggiator;
            arpeggiator.prepare (sampleRate, 512);
            arpeggiator.setSettings (makeSettings (c.mode, c.octaves, c.pattern, c.steps));
            expectEquals (describe (play (arpeggiator, press ({ 67, 60, 64 }), 65000), false, false), juce::String (c.notes));
        }

        beginTest ("random notes never repeat the last one; a random pass takes each note once");
        {
            Arpeggiator arpeggiator;
            arpeggiator.prepare (sampleRate, 512);
            arpeggiator.setSettings (makeSettings (Mode::random));
            const auto notes = juce::StringArray::fromTokens (
                describe (play (arpeggiator, press ({ 60, 64, 67 }), 700000), false, false), false);

            for (int i = 1; i < notes.size(); ++i)
                expect (notes[i] != notes[i - 1]);

            arpeggiator.setSettings (makeSettings (Mode::up, 1, Pattern::random, 128));
            arpeggiator.reset();
            const auto shuffled = juce::StringArray::fromTokens (
                describe (play (arpeggiator, press ({ 60, 64, 67 }), 700000), false, false), false);

            for (int i = 0; i + 3 <= 99; i += 3)
                expect (shuffled[i] != shuffled[i + 1] && shuffled[i + 1] != shuffled[i + 2] && shuffled[i] != shuffled[i + 2]);
        }
    }

    void testTiming()
    {
        beginTest ("steps keep their time over any number of blocks");

        for (const auto blockSize : { 64, 333, 512 })
        {
            Arpeggiator arpeggiator;
            arpeggiator.prepare (sampleRate, blockSize);
            arpeggiator.setSettings (makeSettings());
            int step = 0;

            for (const auto event : play (arpeggiator, press ({ 60 }, 37), 48000 * 60, blockSize))
                if (event.getMessage().isNoteOn())
                    expectEquals (event.samplePosition, (int) std::ceil (37.0 + step++ * sampleRate / 7.0 - 1.0e-6));

            expectEquals (step, 420);
        }

        beginTest ("a preset's gate is in per cent, down to the lowest; a module's is a choice");

        PresetValues values;

        for (const auto& [stored, ofPreset, ofModule] : { std::tuple (0.0f, 0.01f, 0.25f), std::tuple (1.0f, 0.01f, 0.5f),
                                                          std::tuple (4.0f, 0.04f, 1.0f), std::tuple (64.0f, 0.64f, 0.64f) })
        {
            values.set (Index::arpGate, stored);
            expectWithinAbsoluteError (readArpeggiatorSettings (values).gate, ofPreset, 0.0001f);
            expectWithinAbsoluteError (readModuleArpeggiatorSettings (values).gate, ofModule, 0.0001f);
        }

        beginTest ("gate and swing");

        struct Case { float gate, swing; const char* events; };

        for (const auto& c : { Case { 0.25f, 0.0f, "60@0 -60@1200 60@4800 -60@6000 60@9600 -60@10800" },
                               Case { 1.0f,  0.0f, "60@0 -60@4800 60@4800 -60@9600 60@9600" },
                               Case { 1.0f,  0.5f, "60@0 -60@6000 60@6000 -60@9600 60@9600" } })
        {
            Arpeggiator arpeggiator;
            arpeggiator.prepare (sampleRate, 512);
            auto settings = makeSettings();
            settings.speed = 10.0f;
            settings.gate = c.gate;
            settings.swing = c.swing;
            arpeggiator.setSettings (settings);
            expectEquals (describe (play (arpeggiator, press ({ 60 }), 11000), true, true), juce::String (c.events));
        }
    }

    void testKeys()
    {
        beginTest ("keys that come and go, the pedal, and switching on and off leave no note behind");

        Arpeggiator arpeggiator;
        arpeggiator.prepare (sampleRate, 512);
        auto settings = makeSettings();
        settings.speed = 10.0f;
        settings.enabled = false;
        arpeggiator.setSettings (settings);
        expectEquals (describe (play (arpeggiator, press ({ 60, 64 }, 10), 512), true, true), juce::String ("60@10 64@10"));

        settings.enabled = true; // takes over what is held
        arpeggiator.setSettings (settings);
        expectEquals (describe (play (arpeggiator, {}, 9000), true, true), juce::String ("-60@0 -64@0 60@0 -60@3600 64@4800 -64@8400"));

        juce::MidiBuffer events; // the pedal holds 60; 64 goes up with it
        events.addEvent (juce::MidiMessage::noteOff (1, 64), 0);
        events.addEvent (juce::MidiMessage::controllerEvent (1, 64, 127), 1);
        events.addEvent (juce::MidiMessage::noteOff (1, 60), 2);
        events.addEvent (juce::MidiMessage::controllerEvent (1, 64, 0), 6000);
        events.addEvent (juce::MidiMessage::noteOff (1, 50), 7000); // pressed before the arpeggiator saw it
        expectEquals (describe (play (arpeggiator, events, 20000), true, true), juce::String ("60@600 -60@4200 60@5400 -50@7000 -60@9000"));

        play (arpeggiator, press ({ 60 }), 512);
        settings.enabled = false;
        arpeggiator.setSettings (settings);
        expectEquals (describe (play (arpeggiator, {}, 20000), true, true), juce::String ("-60@0 60@0"), "the key is still down");
    }
};

static ArpeggiatorTests arpeggiatorTests;
