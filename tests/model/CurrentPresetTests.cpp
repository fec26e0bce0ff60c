#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"
#include "model/instrument/InstrumentParameters.h"
#include "tests/support/Messages.h"

#include <thread>

/** Presets come and go while another thread reads the current one's settings, as the audio thread does.
    The thread sanitiser sees what the numbers don't; the long form belongs to the soak runs. */
struct CurrentPresetTests final : public juce::UnitTest
{
    CurrentPresetTests (const juce::String& folder, int steps)
        : UnitTest ("Current preset across threads", folder), numSteps (steps) {}

    void runTest() override
    {
        beginTest ("another thread reads the current preset in " + juce::String (numSteps) + " steps of editing");

        auto tree = createInstrumentState();
        InstrumentParameters instrument (tree);
        std::atomic<bool> finished { false };
        std::atomic<int> numReads { 0 }, numWrong { 0 };

        std::thread reader ([&]
        {
            PresetValues::Ptr keptByVoice;

            while (! finished)
            {
                auto* values = instrument.readCurrentValues();

                if (numReads % 16 == 0)
                    std::this_thread::sleep_for (std::chrono::microseconds (300)); // a block that takes its time

                const auto filter = values->getFilterParameters();

                if (filter.cutoff < 100.0f || values->getDelayParameters().timeMs != 500.0f) // freed memory reads otherwise
                    ++numWrong;

                if (keptByVoice != nullptr && keptByVoice->getFilterParameters().cutoff < 100.0f)
                    ++numWrong;

                switch (numReads++ % 64) // half of the time nothing but the last read() protects the values
                {
                    case 0:  keptByVoice = values; break;
                    case 32: keptByVoice = nullptr; break;
                    default: break;
                }
            }
        });

        auto random = getRandom();

        for (int i = 0; i < numSteps; ++i)
        {
            const auto any = random.nextInt (instrument.getNumPresets());
            auto& preset = instrument.getAllPresets()[(size_t) any]->getPresetState();

            switch (instrument.getNumPresets() < 3 ? 0 : random.nextInt (6))
            {
                case 0:  instrument.addPreset (juce::String (i)); break;
                case 1:  instrument.removeCurrentPreset(); break;
                case 2:  instrument.selectPreset (any); break;
                case 3:  instrument.movePresetUp (preset); break;
                case 4:  instrument.movePresetDown (preset); break;
                default: preset.setProperty (IDs::filterCutoff, 100.0 + i, nullptr); break;
            }

            if (i % 10 == 0)
                runMessages (1);
        }

        finished = true;
        reader.join();
        runMessages (5);

        expectGreaterThan (numReads.load(), 100);
        expectEquals (numWrong.load(), 0);
    }

    const int numSteps;
};

static CurrentPresetTests currentPresetTests ("model", 500), longCurrentPresetTests ("Soak", 10000);
