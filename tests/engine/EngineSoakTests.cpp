/*
 * Soaks one engine in random playing and random editing at once and checks that the sound stays
 * finite, free of clicks and free of hanging notes. Player processes blocks on its own thread,
 * while Editor changes the model from the test's thread. A lock keeps device changes and the
 * silence check apart from playing, but edits don't take it, so they meet running blocks. Each
 * round makes 200 edits, lets the sound die away, switches between sampler and synth editing and
 * changes the device. Findings gather in atomics on the player and are judged once, after the last
 * round.
 */
#include "model/instrument/SynthModules.h"
#include "tests/support/AudioThreadGuard.h"
#include "tests/support/Messages.h"
#include "tests/support/TestInstrument.h"
#include "tests/support/TestOptions.h"

#include <thread>

namespace
{
    // One period takes 48000 / 400 = 120 frames, so the lengths Editor writes, all multiples of
    // 6000, hold whole periods.
    constexpr double sineFrequency = 400.0, fileRate = 48000.0;

    /** Plays random notes on a thread of its own, as a device would, and listens for clicks and hanging notes. */
    class Player
    {
    public:
        Player (AudioModuleManager& engineToPlay, juce::int64 seed) : engine (engineToPlay), random (seed)
        {
            // Started in the body, not in the initialiser list, because run() uses the other
            // members at once and they must all be initialised by then.
            thread = std::thread ([this] { run(); });
        }

        ~Player()
        {
            // The flag must be set before the join, or run() would never return. It is looked at
            // only between batches of 20 blocks, so the join may wait for a whole batch.
            shouldStop = true;
            thread.join();
        }

        /** No block runs meanwhile. */
        void changeDevice (double sampleRate, int newBlockSize)
        {
            const juce::ScopedLock lock (deviceLock);
            engine.prepare (sampleRate, newBlockSize);
            blockSize = newBlockSize;
            rate = sampleRate;
            // The fourth difference must not span samples from before and after the change.
            history = {};
        }

        /** Lets go of all keys and returns how loud it still is when the longest one-shot has ended. */
        float getRemains()
        {
            const juce::ScopedLock lock (deviceLock);
            juce::MidiBuffer midi;

            // Only keys marked as held get a note-off, and the exchange clears the mark, so the
            // next toggle of such a key is a note-on again.
            for (int key = 0; key < 128; ++key)
                if (std::exchange (held[(size_t) key], false))
                    midi.addEvent (juce::MidiMessage::noteOff (1, key), 0);

            // Controller 64 is the sustain pedal. The random events may have left it down, and it
            // would then hold notes whose keys are up.
            midi.addEvent (juce::MidiMessage::controllerEvent (1, 64, 0), 0);
            play (midi, blockSize);

            // The longest file has 54000 frames, 1.125 s at its own rate, so four seconds leave
            // room for slowed playback and releases. At 44100 Hz and 512 samples this makes 345
            // blocks; only the last one is measured.
            for (int done = 0; done < (int) (4.0 * rate); done += blockSize)
                play ({}, blockSize);

            return output.getMagnitude (0, blockSize);
        }

        // Shared between the threads without the lock: the test sets listensForEdges and reads the
        // others while blocks are running.
        std::atomic<bool> listensForEdges { true };
        std::atomic<float> sharpestEdge { 0.0f };
        std::atomic<const char*> offence { nullptr };
        std::atomic<bool> isFinite { true };
        std::atomic<juce::int64> samplesPlayed { 0 };

    private:
        void run()
        {
            while (! shouldStop)
            {
                // Held for a batch of 20 blocks and released between batches, which is when
                // changeDevice() and getRemains() can get in.
                const juce::ScopedLock lock (deviceLock);

                for (int block = 0; block < 20; ++block)
                {
                    const auto length = 1 + random.nextInt (blockSize); // devices may bring less than announced
                    juce::MidiBuffer midi;

                    // Positions rise by at least one and stay below length. Since the first is
                    // drawn from 0 to 1499, many short blocks carry no event at all.
                    for (int sample = random.nextInt (1500); sample < length; sample += 1 + random.nextInt (1500))
                        addRandomEvent (midi, sample);

                    play (midi, length);
                }
            }
        }

        void addRandomEvent (juce::MidiBuffer& midi, int sample)
        {
            const auto key = 48 + random.nextInt (13);

            // Pedal, pitch wheel and all-notes-off come once in 40 events each; the other 37
            // toggle a key. All-notes-off leaves held as it is, so a key may later get a note-off
            // for a note that has already ended.
            switch (random.nextInt (40))
            {
                case 0:     midi.addEvent (juce::MidiMessage::controllerEvent (1, 64, random.nextInt (128)), sample); break;
                case 1:     midi.addEvent (juce::MidiMessage::pitchWheel (1, random.nextInt (16384)), sample); break;
                case 2:     midi.addEvent (juce::MidiMessage::allNotesOff (1), sample); break;
                default:
                    held[(size_t) key] = ! held[(size_t) key];
                    // Velocity starts at 1 because a note-on with velocity 0 means note-off in
                    // MIDI. The cast picks the overload for 0 to 127 instead of the one taking a
                    // float.
                    midi.addEvent (held[(size_t) key] ? juce::MidiMessage::noteOn (1, key, (juce::uint8) (1 + random.nextInt (127)))
                                                      : juce::MidiMessage::noteOff (1, key), sample);
            }
        }

        void play (const juce::MidiBuffer& events, int length)
        {
            // Copying the events and sizing the buffer may allocate, so both come before the
            // guard's scope; listening comes after it.
            auto midi = events;
            // Never shrinks, and the last flag reuses the memory. The buffer can therefore be
            // longer than the block, and everything that reads it must go by length.
            output.setSize (2, juce::jmax (length, output.getNumSamples()), false, false, true);

            {
                const AudioThreadGuard guard;
                engine.processAudioWithMidi (output.getArrayOfWritePointers(), 2, length, midi);

                if (AudioThreadGuard::getNumOffences() > 0)
                    offence = AudioThreadGuard::getFirstOffence();
            }

            samplesPlayed += length;
            listen (length);
        }

        /** Sums of slow sines nearly vanish in their fourth difference; a step of a single voice does not. */
        void listen (int length)
        {
            for (int i = 0; i < length; ++i)
            {
                const auto value = output.getSample (0, i);
                // Once false it stays false. The separate load and store are enough because play()
                // only runs under deviceLock, so there is one writer at a time.
                isFinite = isFinite && std::isfinite (value);
                std::rotate (history.begin(), history.begin() + 1, history.end());
                history.back() = value;
                // A step of height h passes through as h, -3h, 3h, -h, so it peaks at three times
                // its height: 0.0134 gives 0.0402, just over the test's limit. A 400 Hz sine at
                // 44100 Hz keeps only about a hundred-thousandth of its amplitude. As history
                // outlives the block, steps between blocks count too.
                const auto edge = std::abs (history[0] - 4.0f * history[1] + 6.0f * history[2] - 4.0f * history[3] + history[4]);

                // A NaN fails this comparison and leaves the maximum alone, so isFinite is what
                // reports it.
                if (listensForEdges && edge > sharpestEdge)
                    sharpestEdge = edge;
            }
        }

        AudioModuleManager& engine;
        // A generator of its own, because juce::Random must not be used from two threads at once.
        juce::Random random;
        juce::CriticalSection deviceLock;
        juce::AudioBuffer<float> output { 2, 2048 };
        // What was last sent for each key, not what is sounding.
        std::array<bool, 128> held {};
        std::array<float, 5> history {};
        int blockSize = 512;
        double rate = 44100.0;
        std::atomic<bool> shouldStop { false };
        std::thread thread;
    };

    /** Edits an instrument as a hurried user would, but leaves it made of sines. */
    class Editor
    {
    public:
        Editor (TestInstrument& instrumentToEdit, juce::Random& generator) : instrument (instrumentToEdit), random (generator)
        {
            // Lengths run from 24000 to 54000 frames, 0.5 to 1.125 s.
            for (int i = 0; i < 6; ++i)
                files.push_back (writeSine (i, 24000 + 6000 * i));

            // Never written here, so about one added sample in seven refers to a file that doesn't
            // exist.
            files.push_back (instrument.folder.getChildFile ("missing.wav"));
        }

        void edit()
        {
            auto& model = instrument.engine.instrumentParameters;
            auto* preset = model.getCurrentPreset();

            if (preset == nullptr)
                return model.addPreset ("New");

            // nextInt() needs a positive limit, hence the 1 for a preset without layers. Index 0
            // is then asked for, and a null result turns this edit into adding a layer.
            auto layer = preset->getLayerParameters (random.nextInt (juce::jmax (1, preset->getNumLayers())));

            if (layer == nullptr)
                return preset->addLayer();

            // A ValueTree is a handle to shared data, so changes through this copy reach the model
            // itself.
            auto layerNode = layer->getNode();
            auto sample = layer->getNumSamples() > 0
                              ? layer->getSampleParameters (random.nextInt (layer->getNumSamples()))->getNode()
                              : juce::ValueTree();

            // Eight of the 24 values fall to the default, so a third of the edits go to a sample.
            // Where a case both adds and removes, a limit decides which, to keep the instrument
            // small: two layers, four presets, five samples.
            switch (random.nextInt (24))
            {
                case 0:     return preset->getNumLayers() < 2 ? preset->addLayer() : preset->removeLayer (0);
                case 1:     return preset->moveLayerUp (1);
                // Takes any child, sample or module. In an empty layer index 0 is out of range,
                // and removeChild() then does nothing.
                case 2:     return layerNode.removeChild (random.nextInt (juce::jmax (1, layerNode.getNumChildren())), nullptr);
                case 3:     return addModule (layerNode);
                case 4:     return model.getNumPresets() < 4 ? model.addPreset ("New") : model.removeCurrentPreset();
                case 5:     return model.selectPreset (random.nextInt (model.getNumPresets()));
                case 6:     return editPreset (preset->getPresetState());
                case 7:     instrument.engine.tryOut ((AudioModuleManager::ModuleType) (usesSynth ? random.nextInt (4) : 0)); return;
                case 8:     return editLayer (layerNode);
                case 9:     return editModule (layerNode);
                case 10:    return random.nextInt (4) == 0 ? reload() : editPreset (preset->getPresetState());
                // Only the contents of the file change, not the tree, so the sampler parameters
                // have to be notified explicitly.
                case 11:    writeSine (random.nextInt (6), 30000); return preset->notifySampleParametersChanged();
                case 12: case 13: case 14: case 15:
                            return layer->getNumSamples() < 5 ? addSample (layerNode) : layer->removeSample (0);
                default:    return sample.isValid() ? editSample (sample) : addSample (layerNode);
            }
        }

        /** What is being played, for the log of a fault that comes once in an hour. */
        juce::String describe()
        {
            auto* preset = instrument.engine.instrumentParameters.getCurrentPreset();
            return "in module type " + juce::String (instrument.engine.getModuleType()) + " of "
                    + (preset != nullptr ? preset->getPresetState().toXmlString() : "no preset");
        }

        // Lets edit() try out all four module types instead of only type 0. The test flips it
        // between rounds.
        bool usesSynth = false;

    private:
        juce::File writeSine (int index, int numFrames)
        {
            return instrument.writeFile (juce::String (index) + ".wav",
                                         TestInstrument::makeSine (sineFrequency, fileRate, numFrames, 1 + index % 2, 0.05f), fileRate);
        }

        void reload()
        {
            if (random.nextBool())
                instrument.engine.samplerProcessor.loadPreset (instrument.tree);

            instrument.reload();
        }

        double between (double lowest, double highest)    { return lowest + random.nextDouble() * (highest - lowest); }

        void addSample (juce::ValueTree& layer)
        {
            auto sample = createSampleState (files[(size_t) random.nextInt ((int) files.size())], 60, { 0, 127 }, { 0, 127 });
            sample.setProperty (IDs::loopMode, random.nextInt (2), nullptr);
            // editSample() keeps to the same minimum of 20. A shorter fade could turn a loop's
            // seam into an edge that the test takes for a click.
            sample.setProperty (IDs::loopFade, 20.0, nullptr); // sampleStart and sampleEnd cut loops anywhere
            sample.setProperty (IDs::rrGroup, 1 + random.nextInt (2), nullptr);
            layer.appendChild (sample, nullptr);
        }

        void editSample (juce::ValueTree& sample)
        {
            // Drawn afresh for each edit, not read from the sample, so loopEnd can land before the
            // stored loopStart: 8000 from an earlier edit, then 500 + 1000 = 1500.
            const auto start = random.nextInt (9000);

            switch (random.nextInt (12))
            {
                case 0:     sample.setProperty (IDs::loopStart, start, nullptr); break;
                case 1:     sample.setProperty (IDs::loopEnd, start + random.nextInt (12000), nullptr); break;
                case 2:     sample.setProperty (IDs::loopFade, between (20.0, 100.0), nullptr); break;
                case 3:     sample.setProperty (IDs::sampleStart, random.nextInt (9000), nullptr); break;
                case 4:     sample.setProperty (IDs::sampleEnd, random.nextInt (24000), nullptr); break;
                case 5:     sample.setProperty (IDs::sampleGain, between (-60.0, 0.0), nullptr); break;
                case 6:     sample.setProperty (IDs::samplePan, between (-100.0, 100.0), nullptr); break;
                case 7:     sample.setProperty (IDs::sampleTune, between (-3.0, 3.0), nullptr); break;
                case 8:     sample.setProperty (IDs::sampleReversed, random.nextInt (4) == 0, nullptr); break;
                case 9:     sample.setProperty (IDs::oneShot, random.nextInt (4) == 0, nullptr); break;
                case 10:    sample.setProperty (IDs::sampleFadein, between (0.0, 0.1), nullptr); break;
                case 11:    sample.setProperty (IDs::loopMode, random.nextInt (2), nullptr); break;
                default:    break;
            }
        }

        void editLayer (juce::ValueTree& layer)
        {
            layer.setProperty (IDs::layerGain, between (-20.0, 0.0), nullptr);
            layer.setProperty (IDs::layerPan, between (-100.0, 100.0), nullptr);
            layer.setProperty (IDs::releasePct, between (0.0, 200.0), nullptr);
            // At most 59, while Player's keys run from 48 to 60, so a high value puts some of them
            // below the start but never the top one.
            layer.setProperty (IDs::keyStart, random.nextInt (60), nullptr);
        }

        void editPreset (juce::ValueTree& preset)
        {
            switch (random.nextInt (9))
            {
                case 0:     preset.setProperty (IDs::synthMode, random.nextInt (3), nullptr); break;
                case 1:     preset.setProperty (IDs::numVoices, 1 + random.nextInt (32), nullptr); break;
                case 2:     preset.setProperty (IDs::glideTime, between (0.0, 0.3), nullptr); break;
                case 3:     preset.setProperty (IDs::attack, between (0.0, 0.1), nullptr); break;
                case 4:     preset.setProperty (IDs::release, between (0.0, 0.3), nullptr); break;
                case 5:     preset.setProperty (IDs::lfoRouting, random.nextInt (5), nullptr); break;
                case 6:     preset.setProperty (IDs::lfoDepth, between (0.0, 50.0), nullptr); break;
                case 7:     preset.setProperty (IDs::arpEnabled, random.nextBool(), nullptr); break;
                case 8:     preset.setProperty (IDs::gain, between (-30.0, 0.0), nullptr); break;
                default:    break;
            }
        }

        void addModule (juce::ValueTree& layer)
        {
            SynthLayers layers;
            layers.read (layer.getParent());

            for (int i = 0; i < layers.size(); ++i)
                if (layers.get (i)->node == layer)
                    layers.addModule (i, juce::StringArray { "OSC", "LFO", "ARP" }[random.nextInt (3)]);
        }

        void editModule (juce::ValueTree& layer)
        {
            // Samples are children of the layer too; they match none of the types and stay
            // untouched.
            for (auto module : layer)
            {
                if (module.hasType (IDs::OSC))
                    module.setProperty (IDs::synthUnison, random.nextInt (5), nullptr);
                else if (module.hasType (IDs::LFO))
                    module.setProperty (IDs::lfoRouting, random.nextInt (5), nullptr);
                else if (module.hasType (IDs::ARP))
                    module.setProperty (IDs::arpEnabled, random.nextBool(), nullptr);
            }
        }

        TestInstrument& instrument;
        juce::Random& random;
        std::vector<juce::File> files;
    };
}

/** A long evening of playing and editing at once. */
struct EngineSoakTests final : public juce::UnitTest
{
    EngineSoakTests() : juce::UnitTest ("Engine", "Soak") {}

    void runTest() override
    {
        beginTest ("dense playing through random edits, reloads and device changes");

        auto random = getRandom();
        // Declared before the player and so destroyed after it: the thread is joined before the
        // engine goes away.
        TestInstrument instrument;
        Editor editor (instrument, random);
        Player player (instrument.engine, random.nextInt64());

        int round = 0;
        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * TestOptions::get().seconds;

        while (juce::Time::getMillisecondCounterHiRes() < end)
        {
            // Messages run after about one edit in 20, so edits pile up in between.
            for (int i = 0; i < 200; ++i)
            {
                editor.edit();

                if (random.nextInt (20) == 0)
                    runMessages (1 + random.nextInt (100));
            }

            expectLessThan (player.getRemains(), 1.0e-6f, "a note hangs " + editor.describe());

            // The first round runs without synth edits, the second with them, and so on in turn.
            editor.usesSynth = ++round % 2 == 1;
            // Back to the sampler before edges are listened for again. In the other direction no
            // synth can be tried out before listening is off, as edits only resume in the next
            // round.
            instrument.engine.tryOut (AudioModuleManager::samplerModule);
            player.listensForEdges = ! editor.usesSynth; // its oscillators are louder than the samples

            const auto rates = { 44100.0, 48000.0, 96000.0 };
            // An initializer_list has no index operator, hence begin(). Block sizes go down to a
            // single sample, where getRemains() needs 384000 blocks at 96000 Hz.
            player.changeDevice (rates.begin()[random.nextInt (3)], 1 + random.nextInt (1024));
        }

        expect (player.offence == nullptr, player.offence.load());
        expect (player.isFinite);
        expectLessThan (player.sharpestEdge.load(), 0.04f, "sines that start together make half of it, a single click more");
        logMessage (juce::String (player.samplesPlayed / 48000) + " s played, sharpest edge " + juce::String (player.sharpestEdge.load()));
    }
};

// Constructing a juce::UnitTest adds it to the global list of tests, so this object is all the
// registration needed.
static EngineSoakTests engineSoakTests;
