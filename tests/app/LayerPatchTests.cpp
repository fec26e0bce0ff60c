#include "plugin/PluginProcessor.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestProgram.h"

/** A patch made on the synth page, on its way through the program. */
struct LayerPatchTests final : public juce::UnitTest
{
    LayerPatchTests() : UnitTest ("Layer patch", "app") {}

    /** The level of a key once it has settled. */
    template <typename PlayBlock>
    static float playKey (PlayBlock&& playBlock)
    {
        auto level = playBlock (juce::MidiMessage::noteOn (1, 60, 0.8f));

        for (int block = 0; block < 40; ++block)
            level = playBlock ({});

        playBlock (juce::MidiMessage::noteOff (1, 60));

        for (int block = 0; block < 400; ++block)
            playBlock ({});

        return level;
    }

    void runTest() override
    {
        beginTest ("oscillators in layers sound alike on every page, after reopening and in the exported instrument");

        TestProgram program;
        TestDevice device (48000.0, 512);
        auto& callback = program.main.getDeviceCallback();
        callback.audioDeviceAboutToStart (&device);

        const auto playInProgram = [&]
        {
            runMessages (150); // edits are taken over

            return playKey ([&] (const std::optional<juce::MidiMessage>& message)
            {
                if (message.has_value())
                    callback.handleIncomingMidiMessage (nullptr, *message);

                return TestDevice::play (callback, 512).getMagnitude (0, 512);
            });
        };

        auto& instrument = program.main.getInstrument();
        program.main.setPage (AppNavigation::synthEditorPage);
        instrument.addPreset ("Patch");
        auto patch = instrument.getCurrentPreset()->getPresetState();
        expectEquals (patch[IDs::presetName].toString(), juce::String ("Patch"));
        patch.setProperty (IDs::synthEnabled, false, nullptr);

        auto& editor = *program.main.getPages().synthEditor;
        editor.createNewLayer ("New Layer");
        editor.addModuleToLayer (1, "OSC");

        const auto expected = playInProgram();
        expectGreaterThan (expected, 0.05f);

        for (const auto page : { AppNavigation::sampleEditorPage, AppNavigation::guiDesignerPage,
                                 AppNavigation::playgroundPage, AppNavigation::synthEditorPage })
        {
            program.main.setPage (page);
            expectWithinAbsoluteError (playInProgram(), expected, 0.01f * expected, "page " + juce::String ((int) page));
        }

        instrument.selectPreset (0);
        instrument.selectPreset (instrument.getNumPresets() - 1);
        expectWithinAbsoluteError (playInProgram(), expected, 0.01f * expected, "after another preset");

        program.main.reloadSampler();
        expectWithinAbsoluteError (playInProgram(), expected, 0.01f * expected, "after reopening");

        ExportedPluginProcessor plugin (createInstrumentSound());
        plugin.applyPresetTree (patch.createCopy(), -1, {}, -1, -1, {});
        plugin.prepareToPlay (48000.0, 512);

        const auto exported = playKey ([&] (const std::optional<juce::MidiMessage>& message)
        {
            juce::AudioBuffer<float> buffer (2, 512);
            juce::MidiBuffer midi;

            if (message.has_value())
                midi.addEvent (*message, 0);

            plugin.processBlock (buffer, midi);
            return buffer.getMagnitude (0, 512);
        });

        expectWithinAbsoluteError (exported, expected, 0.01f * expected, "exported");
    }
};

static LayerPatchTests layerPatchTests;
