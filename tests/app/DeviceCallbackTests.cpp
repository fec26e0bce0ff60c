#include "app/audio/TestNotes.h"
#include "engine/AudioModuleManager.h"
#include "library/templates/NewProjects.h"
#include "library/templates/TemplatePresets.h"
#include "tests/playground/FakePlugin.h"
#include "tests/support/AudioThreadGuard.h"
#include "tests/support/Messages.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestInstrument.h"

/** What goes to the audio device: the instrument, and a previewed file on top. */
struct DeviceCallbackTests final : public juce::UnitTest
{
    DeviceCallbackTests() : UnitTest ("Audio and MIDI devices", "app") {}

    struct Scene
    {
        explicit Scene (double sampleRate = 48000.0, int blockSize = 512) : device (sampleRate, blockSize)
        {
            applyProfessionalSynthPresetDefaults (project);
            engine.samplerProcessor.reloadSamples(); // else it would load them a little later
            callback.audioDeviceAboutToStart (&device);
        }

        float playLevel (int numBlocks, int numSamples = 512)
        {
            float level = 0.0f;

            for (int i = 0; i < numBlocks; ++i)
                level = juce::jmax (level, TestDevice::play (callback, numSamples).getMagnitude (0, numSamples));

            return level;
        }

        juce::ValueTree project = createBlankAppState();
        juce::AudioDeviceManager devices;
        juce::MidiKeyboardState keyboardState;
        AudioModuleManager engine { project.getChildWithName (IDs::INSTRUMENT), keyboardState };
        DeviceCallback callback { devices, keyboardState, engine };
        TestDevice device;
    };

    void runTest() override
    {
        testNotes();
        testMute();
        testPreview();
        testPlayground();
    }

    void testNotes()
    {
        beginTest ("the first preset of a new project sounds from keyboards on the screen and from MIDI inputs");

        for (const auto fromScreen : { false, true })
        {
            Scene scene;
            expectEquals (scene.playLevel (4), 0.0f);

            const auto note = juce::MidiMessage::noteOn (1, 60, 0.8f);

            if (fromScreen)
                scene.keyboardState.noteOn (1, 60, 0.8f);
            else
                scene.callback.handleIncomingMidiMessage (nullptr, note);

            juce::String shown;
            scene.callback.onMidiMessage = [&shown] (const juce::String& text) { shown = text; };
            runMessages (50);

            expect (scene.keyboardState.isNoteOn (1, 60), "every keyboard on the screen shows it");
            expect (shown == (fromScreen ? juce::String() : note.getDescription()));
            expectGreaterThan (scene.playLevel (20), 0.01f);

            scene.keyboardState.noteOff (1, 60, 0.0f);
            scene.playLevel (400);
            expectLessThan (scene.playLevel (20), 0.001f, "one message came, not two"); // else a second voice still holds the note
        }

        beginTest ("a key and a pedal that are down on a keyboard end when it is unplugged");
        {
            Scene scene;
            scene.callback.handleIncomingMidiMessage (nullptr, juce::MidiMessage::controllerEvent (1, 64, 127));
            scene.callback.handleIncomingMidiMessage (nullptr, juce::MidiMessage::noteOn (1, 60, 0.8f));
            runPendingMessages();
            expectGreaterThan (scene.playLevel (20), 0.01f);

            scene.callback.releaseKeys ({});
            expect (! scene.keyboardState.isNoteOn (1, 60));
            scene.playLevel (400);
            expectLessThan (scene.playLevel (20), 0.001f);
        }

        beginTest ("what was played while no device ran is not heard later");
        {
            Scene scene;

            for (int i = 0; i < MidiInbox::capacity - 2; ++i)
                scene.callback.handleIncomingMidiMessage (nullptr, juce::MidiMessage::noteOff (1, 50));

            scene.callback.handleIncomingMidiMessage (nullptr, juce::MidiMessage::noteOn (1, 60, 0.8f));
            scene.callback.handleIncomingMidiMessage (nullptr, juce::MidiMessage::noteOff (1, 60)); // finds no room
            scene.callback.audioDeviceAboutToStart (&scene.device);
            expectEquals (scene.playLevel (20), 0.0f);
        }

        beginTest ("a test note switches the synthesiser on and ends by itself");

        Scene tested;
        TestNotes testNotes { tested.engine, tested.keyboardState };
        testNotes.play (60, 0.8f);
        expectEquals ((int) tested.engine.getModuleType(), (int) AudioModuleManager::synthModule);
        expectGreaterThan (tested.playLevel (20), 0.01f);
        runMessages (700);
        expect (! tested.keyboardState.isNoteOn (1, 60));

        beginTest ("the audio thread waits for nobody, whatever the length of a block");

        Scene scene;
        juce::AudioBuffer<float> output (2, 3000);

        for (const auto length : { 512, 64, 3000, 1 })
        {
            for (int key = 40; key < 80; ++key)
                scene.callback.handleIncomingMidiMessage (nullptr, juce::MidiMessage::noteOn (1, key, 0.5f));

            const AudioThreadGuard guard;
            scene.callback.audioDeviceIOCallbackWithContext (nullptr, 0, output.getArrayOfWritePointers(), 2, length, {});
            expectEquals (AudioThreadGuard::getNumOffences(), 0, AudioThreadGuard::getFirstOffence());
        }
    }

    void testMute()
    {
        beginTest ("a reload silences the instrument, not the preview");

        Scene scene;
        const TestInstrument files;
        scene.keyboardState.noteOn (1, 60, 0.8f);
        scene.playLevel (20);

        const DeviceCallback::InstrumentMute mute (scene.callback);
        expectEquals (scene.playLevel (4), 0.0f);

        scene.callback.samplePreview.playPreview (
            files.writeFile ("preview.wav", TestInstrument::makeSine (440.0, 48000.0, 48000), 48000.0));
        expectWithinAbsoluteError (scene.playLevel (4), 0.5f, 0.01f);
    }

    void testPlayground()
    {
        beginTest ("a plug-in that is tried out plays the keys alone, elsewhere the instrument, and no note hangs");

        Scene scene;
        const auto send = [&scene] (const juce::MidiMessage& message) { scene.callback.handleIncomingMidiMessage (nullptr, message); };
        const auto pedal = [] (int value) { return juce::MidiMessage::controllerEvent (1, 64, value); };

        send (pedal (127));
        send (juce::MidiMessage::noteOn (1, 60, 0.8f));
        expectGreaterThan (scene.playLevel (20), 0.01f);

        int numHeard = 0;
        auto plugin = std::make_unique<FakePlugin> (0, 2);
        plugin->onBlock = [&numHeard] (juce::AudioBuffer<float>&, juce::MidiBuffer& midi) { numHeard += midi.getNumEvents(); };
        juce::String error;
        expect (scene.callback.playground.loadInstance (std::move (plugin), error), error);
        scene.callback.isPlaygroundShown = true;

        send (juce::MidiMessage::noteOff (1, 60));
        send (pedal (0));
        scene.playLevel (400);
        send (pedal (127));
        send (juce::MidiMessage::noteOn (1, 64, 0.8f));
        expectLessThan (scene.playLevel (20), 0.001f);
        expectEquals (numHeard, 4);

        scene.callback.isPlaygroundShown = false;
        send (juce::MidiMessage::noteOff (1, 64));
        send (juce::MidiMessage::noteOn (1, 64, 0.8f));
        expectGreaterThan (scene.playLevel (20), 0.01f);
        expectEquals (numHeard, 5); // the note's end alone
    }

    void testPreview()
    {
        beginTest ("a previewed file keeps its pitch and length at any rate, and fades in");

        const TestInstrument files;

        for (const auto deviceRate : { 44100.0, 48000.0, 96000.0 })
        {
            SamplePreviewManager preview;
            preview.setSampleRate (deviceRate);
            preview.playPreview (files.writeFile ("ones.wav", TestInstrument::makeSine (1000.0, 48000.0, 24000), 48000.0)); // half a second

            const auto total = (int) deviceRate;
            juce::AudioBuffer<float> output (2, total);
            output.clear();

            for (int start = 0; start < total; start += 512) // the file is read in multiples of this
            {
                const auto length = juce::jmin (512, total - start);

                expect (runMessagesUntil ([&]
                {
                    float* channels[] { output.getWritePointer (0, start), output.getWritePointer (1, start) };
                    preview.addTo (channels, 2, length);
                    return start >= total / 2 || output.getMagnitude (1, start, length) > 0.0f;
                }));
            }

            int crossings = 0, last = 0;

            for (int i = 0; i < total; ++i)
                if (std::abs (output.getSample (1, i)) > 0.01f)
                    last = i;

            for (int i = 1; i < last; ++i)
                crossings += output.getSample (1, i) * output.getSample (1, i - 1) < 0.0f;

            expectWithinAbsoluteError (crossings, 1000, 4, juce::String (deviceRate));
            expectWithinAbsoluteError ((double) last / deviceRate, 0.5, 0.002);
            expectLessThan (output.getMagnitude (0, 0, 64), 0.5f * 64.0f / 128.0f + 0.001f);
            expectGreaterThan (output.getMagnitude (0, 128, 200), 0.45f);
        }

        beginTest ("a missing file ends the preview that plays");

        SamplePreviewManager preview;
        preview.playPreview (files.writeFile ("long.wav", TestInstrument::makeSine (440.0, 44100.0, 44100), 44100.0));
        preview.playPreview (files.folder.getChildFile ("gone.wav"));

        juce::AudioBuffer<float> output (2, 512);
        output.clear();
        preview.addTo (output.getArrayOfWritePointers(), 2, 512);
        expectEquals (output.getMagnitude (0, 512), 0.0f);
    }
};

static DeviceCallbackTests deviceCallbackTests;
