#include "plugin/PluginProcessor.h"
#include "plugin/instrument/InstrumentSound.h"
#include "tests/support/Messages.h"
#include "tests/support/Phrase.h"
#include "tests/support/TestOptions.h"

#include <thread>

namespace
{
    /** One instance with the threads that a host sets on it. */
    class BusyInstance
    {
    public:
        BusyInstance (const juce::File& samples, const juce::ValueTree& instrument, juce::int64 seed)
            : plugin (std::make_unique<InstrumentSound> (SampleFolders { samples, {} }))
        {
            plugin.instrumentStateTree = instrument.createCopy();
            plugin.selectEmbeddedPreset (0);
            plugin.prepareToPlay (Phrase::sampleRate, Phrase::blockSize);

            threads[0] = std::thread ([this, seed] { playBlocks (juce::Random (seed)); });
            threads[1] = std::thread ([this, seed] { saveAndOpen (juce::Random (seed + 1)); });
        }

        /** On the message thread. */
        void useInterface (juce::Random& random)
        {
            const char* const links[] { "gain", "filterCutoff", "synthEnabled", "Hybrid Mode", "convReverbMix", "convReverbIR",
                                        "delayMix", "synthMode", "numVoices", "veq:band:1:gain", "My Switch" };
            const auto* link = links[random.nextInt ((int) std::size (links))];

            plugin.setParameterValue (link, random.nextFloat());
            plugin.getParameterValue (link, 0.0f);
            plugin.keyboardState.noteOff (1, clickedKey, 0.0f);
            plugin.keyboardState.noteOn (1, clickedKey = 30 + random.nextInt (5), 0.8f);

            if (random.nextInt (40) == 0)
                plugin.selectEmbeddedPreset (random.nextInt (2));
        }

        /** Lets go of all keys and tells what is left after their release. */
        float stop()
        {
            isStopping = true;

            for (auto& thread : threads)
                thread.join();

            runPendingMessages();
            plugin.keyboardState.noteOff (1, clickedKey, 0.0f);

            for (const auto* effect : { "convReverbMix", "delayMix" })
                plugin.setParameterValue (effect, 0.0f);

            plugin.setParameterValue ("gain", 0.8f);
            Phrase::play (plugin, { { 0, TestInstrument::off (heldKey) } });
            return Phrase::play (plugin, {}).getMagnitude (0, Phrase::length);
        }

        std::atomic<int> numHeard { 0 }, numWild { 0 }, numOpened { 0 };

    private:
        void playBlocks (juce::Random random)
        {
            juce::AudioBuffer<float> block;

            while (! isStopping)
            {
                juce::MidiBuffer midi;
                block.setSize (2, 1 + random.nextInt (Phrase::blockSize));

                if (random.nextInt (4) == 0)
                {
                    midi.addEvent (TestInstrument::off (heldKey), 0);
                    midi.addEvent (TestInstrument::on (heldKey = 50 + random.nextInt (24)), random.nextInt (block.getNumSamples()));
                }

                {
                    const juce::ScopedLock asTheHostDoes (plugin.getCallbackLock());

                    if (random.nextInt (100) == 0)
                        plugin.processBlockBypassed (block, midi);
                    else
                        plugin.processBlock (block, midi);
                }

                const auto peak = block.getMagnitude (0, block.getNumSamples());
                numHeard += peak > 0.001f;
                numWild += ! (peak < 1000.0f);
                juce::Thread::sleep (1);
            }
        }

        void saveAndOpen (juce::Random random)
        {
            std::array<juce::MemoryBlock, 4> sessions;

            for (; ! isStopping; ++numOpened)
            {
                plugin.getStateInformation (sessions[(size_t) random.nextInt (4)]);
                const auto& session = sessions[(size_t) random.nextInt (4)];
                plugin.setStateInformation (session.getData(), (int) session.getSize());
                plugin.getTailLengthSeconds();

                if (random.nextInt (20) == 0)
                    plugin.prepareToPlay (random.nextBool() ? 44100.0 : 48000.0, 64 << random.nextInt (4));

                juce::Thread::sleep (random.nextInt (60));
            }
        }

        ExportedPluginProcessor plugin;
        std::array<std::thread, 2> threads;
        std::atomic<bool> isStopping { false };
        int heldKey = 60, clickedKey = 30;
    };
}

class InstrumentSoak final : public juce::UnitTest
{
public:
    InstrumentSoak() : UnitTest ("Instrument plug-ins under a host's threads", "Soak") {}

    void runTest() override
    {
        beginTest ("sessions are saved and opened while notes play, knobs move and bypass comes and goes: no note hangs");

        TestInstrument maker;
        maker.tree.removeAllChildren (nullptr);

        for (const auto* fileName : { "A.wav", "B.wav" })
        {
            auto preset = createPresetState (fileName).setProperty (IDs::release, 0.05, nullptr);
            const auto file = maker.writeFile (fileName, TestInstrument::makeSine (441.0, 44100.0, 20000, 2), 44100.0);
            auto sample = createSampleState (file, 60, { 0, 127 }, { 0, 127 });
            sample.setProperty (IDs::sampleFilePath, fileName, nullptr).setProperty (IDs::loopMode, 1, nullptr);
            preset.appendChild (createLayerState (0, "Layer"), nullptr);
            preset.getChildWithName (IDs::LAYER).appendChild (sample, nullptr);
            maker.tree.appendChild (preset, nullptr);
        }

        auto random = getRandom();
        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * TestOptions::get().seconds;

        while (juce::Time::getMillisecondCounterHiRes() < end)
        {
            BusyInstance first (maker.folder, maker.tree, random.nextInt()), second (maker.folder, maker.tree, random.nextInt());

            for (int i = 0; i < 200 || first.numOpened < 5 || second.numOpened < 5; ++i)
            {
                (random.nextBool() ? first : second).useInterface (random);
                runMessages (random.nextInt (10));
            }

            for (auto* instance : { &first, &second })
            {
                expectLessThan (instance->stop(), 0.0001f, "a note hangs");
                expectGreaterThan (instance->numHeard.load(), 0);
                expectEquals (instance->numWild.load(), 0);
            }
        }
    }
};

static InstrumentSoak instrumentSoak;
