/*
 * Plays an instrument whose sampler sounds on the left and whose oscillators sound on the right,
 * while pedal, arpeggiators, module type and synth mode change under held keys. Two tests follow
 * known sequences, the third draws them at random. In the first and the last, pedal and keys go up
 * at the end, and after half a second the output has to be exactly zero. The second keeps its key
 * down and tells by the channel which sound source is still running.
 */
#include "tests/support/TestInstrument.h"

/** Whatever happens while keys are down: when all are up, it gets silent. */
class HangingNotesTests final : public juce::UnitTest
{
public:
    HangingNotesTests() : UnitTest ("Hanging notes", "engine") {}

    void runTest() override
    {
        testPedal();
        testClosedSampler();
        testRandomPlaying();
    }

private:
    /** An endless sample on the left, oscillators on the right and an arpeggiator in the only layer; the preset has one too. */
    struct Instrument : TestInstrument
    {
        // The nodes and properties are in place before prepare and reload, so the first note
        // already finds the complete instrument. Tests change it afterwards through the tree.
        Instrument()
        {
            auto sample = addSample (writeFile ("a.wav", makeSine (440.0, 48000.0, 24000), 48000.0));
            sample.setProperty (IDs::loopMode, 1, nullptr);
            sample.setProperty (IDs::samplePan, -100.0, nullptr);
            // Keys 60 to 62 play the sample and the oscillators, key 63 the oscillators alone, so
            // the random playing meets both kinds.
            sample.setProperty (IDs::keyEnd, 62, nullptr);
            getLayer().appendChild (juce::ValueTree (IDs::OSC, { { IDs::synthEnabled, true }, { IDs::synthPan, 100.0 } }), nullptr);
            getLayer().appendChild (arpeggiator, nullptr);
            getPreset().setProperty (IDs::synthPan, 100.0, nullptr);
            // Short enough that notes which were let go are long silent after the 24000 samples in
            // getRemains.
            getPreset().setProperty (IDs::release, 0.01, nullptr);
            getPreset().setProperty (IDs::arpSpeed, 20.0, nullptr);
            engine.prepare (48000.0, 512);
            reload();
        }

        /** Lets the notes end, then tells how loud it still is. */
        float getRemains (std::vector<Event> lastEvents)
        {
            // Half a second at 48000 Hz, which is also time for ten steps of an arpeggio that
            // wrongly runs on. The block after it is measured, so the tail of the release doesn't
            // count.
            play (24000, lastEvents);
            return play (512, {}).getMagnitude (0, 512);
        }

        // A ValueTree is a reference to shared data: the layer gets this very node, and setting a
        // property here changes the arpeggiator in the layer.
        juce::ValueTree arpeggiator { IDs::ARP, { { IDs::arpEnabled, false }, { IDs::arpSpeed, 20.0 }, { IDs::arpGate, 4 } } };
    };

    static juce::MidiMessage pedal (bool isDown)    { return juce::MidiMessage::controllerEvent (1, 64, isDown ? 127 : 0); }

    void testPedal()
    {
        beginTest ("an arpeggio ends although the pedal was down when all notes were switched off");

        Instrument player;
        player.engine.tryOut (AudioModuleManager::synthModule);
        // All notes off arrives while the pedal is still down and before the arpeggiator is
        // switched on. The key that follows has to sound, and has to end once pedal and key are
        // up.
        player.play (2048, { { 0, pedal (true) }, { 1000, juce::MidiMessage::allNotesOff (1) } });
        player.getPreset().setProperty (IDs::arpEnabled, true, nullptr);
        expectGreaterThan (player.play (9600, { { 0, player.on (60) } }).getMagnitude (0, 9600), 0.05f);
        // The pedal goes up first, then the key, both at the start of the block.
        expectEquals (player.getRemains ({ { 0, pedal (false) }, { 0, player.off (60) } }), 0.0f);
    }

    void testClosedSampler()
    {
        beginTest ("the sampler falls silent when only the synthesiser shall play, though a layer's arpeggio runs on");

        Instrument player;
        player.arpeggiator.setProperty (IDs::arpEnabled, true, nullptr);
        player.engine.tryOut (AudioModuleManager::hybridModule);
        // 20 steps a second at 48000 Hz are 2400 samples each. Stopping at 2300 keeps the change
        // of module inside the first step, while its note is sounding.
        expectGreaterThan (player.play (2300, { { 0, player.on (60) } }).getMagnitude (0, 0, 2300), 0.05f); // the next step comes at 2400

        player.engine.tryOut (AudioModuleManager::synthModule);
        // One step is played and not measured, which gives the sampler time to fade out.
        player.play (2400, {});
        const auto sound = player.play (9600, {});
        // The key is still down. The left channel belongs to the sampler and must be exactly zero,
        // the right one to the oscillators and must go on through the next four steps.
        expectEquals (sound.getMagnitude (0, 0, 9600), 0.0f);
        expectGreaterThan (sound.getMagnitude (1, 0, 9600), 0.05f);
    }

    void testRandomPlaying()
    {
        beginTest ("random playing through changes of mode, type and arpeggiators leaves no note on");

        Instrument player;
        // The generator of the unit test framework, so that a failing run can be repeated with the
        // same seed.
        auto random = getRandom();

        for (int round = 0; round < numRounds; ++round)
        {
            // Tells in the failure message what happened in this round. The player is kept from
            // round to round, so settings from earlier rounds still apply although the story
            // doesn't name them.
            juce::StringArray story;

            for (int i = 0; i < 30; ++i)
            {
                std::vector<TestInstrument::Event> events;

                const auto set = [&] (juce::ValueTree node, const juce::Identifier& property, int value)
                {
                    node.setProperty (property, value, nullptr);
                    story.add (node.getType() + " " + property + " " + juce::String (value));
                };

                const auto add = [&] (const juce::MidiMessage& message)
                {
                    // Stays below 512, the shortest stretch played, so the event falls inside it.
                    events.push_back ({ random.nextInt (400), message });
                    story.add (message.getDescription());
                };

                // Key and action are drawn in each pass, whether the key is needed or not. Of 14
                // outcomes four press a key and four let one go, the other six change something
                // around them.
                switch (const auto key = 60 + random.nextInt (4); random.nextInt (14))
                {
                    case 0:     set (player.getPreset(), IDs::synthMode, random.nextInt (3)); break;
                    case 1:     set (player.getPreset(), IDs::arpEnabled, random.nextInt (2)); break;
                    case 2:     set (player.arpeggiator, IDs::arpEnabled, random.nextInt (2)); break;
                    case 3:     add (pedal (random.nextBool())); break;
                    case 4:
                        add (juce::MidiMessage::controllerEvent (
                            1, std::array { 120, 121, 123 }[(size_t) random.nextInt (3)], 0));
                        break;
                    case 5:
                        player.engine.tryOut ((AudioModuleManager::ModuleType) random.nextInt (4));
                        story.add ("type " + juce::String (player.engine.getModuleType()));
                        break;
                    case 6: case 7: case 8: case 9:
                                add (player.on (key)); break;
                    default:    add (player.off (key)); break;
                }

                // From 512 to 3072 samples, so changes fall at different places within the
                // arpeggio steps of 2400.
                player.play (512 * (1 + random.nextInt (6)), events);
            }

            // Lets go of the pedal and all four keys that can be down; a note off for a key that
            // is up does no harm here. The first failure ends the test, as later rounds would
            // start with the note that hangs.
            if (player.getRemains ({ { 0, pedal (false) }, { 0, player.off (60) }, { 0, player.off (61) },
                                     { 0, player.off (62) }, { 0, player.off (63) } }) > 0.0f)
                return expect (false, "round " + juce::String (round) + ": " + story.joinIntoString (", "));
        }
    }

    static constexpr int numRounds = 200;
};

static HangingNotesTests hangingNotesTests;
