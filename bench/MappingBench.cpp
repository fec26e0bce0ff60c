#include "bench/Bench.h"
#include "engine/AudioModuleManager.h"
#include "mapping/MappingEditor.h"
#include "model/instrument/DefaultTrees.h"
#include "services/RUndoManager.h"
#include "tests/support/Messages.h"

namespace
{
    constexpr double sampleRate = 44100.0;

    /** The sample page with its properties beside it, in a window where there is a display, over an engine that follows. */
    struct SampleWindow
    {
        SampleWindow()
        {
            folder.createDirectory();
            engine.prepare (sampleRate, 512);
            page.setBounds (0, 0, 736, 752);
            page.propertiesMenu.setBounds (736, 0, 400, 752);
            window.addAndMakeVisible (page);
            window.addAndMakeVisible (page.propertiesMenu);
            window.setSize (1136, 752);
            window.setVisible (true);

            if (! juce::Desktop::getInstance().getDisplays().displays.isEmpty())
                window.addToDesktop (0);
        }

        ~SampleWindow()
        {
            RUndoManager::get()->clearUndoHistory();
            folder.getParentDirectory().deleteRecursively();
        }

        /** Stereo, 16 bits: 176 kB a second. */
        juce::File writeTone (const juce::String& name, int numSeconds) const
        {
            juce::AudioBuffer<float> second (2, (int) sampleRate);

            for (int i = 0; i < second.getNumSamples(); ++i)
                for (int channel = 0; channel < 2; ++channel)
                    second.setSample (channel, i, 0.25f * (float) std::sin (juce::MathConstants<double>::twoPi * 220.0 * i / sampleRate));

            const auto file = folder.getChildFile (name);
            const std::unique_ptr<juce::AudioFormatWriter> writer (juce::WavAudioFormat().createWriterFor (
                file.createOutputStream().release(), sampleRate, 2, 16, {}, 0));

            for (int i = 0; i < numSeconds; ++i)
                writer->writeFromAudioSampleBuffer (second, 0, second.getNumSamples());

            return file;
        }

        juce::Array<juce::File> writeTones (int count, int numSeconds) const
        {
            juce::Array<juce::File> files { writeTone ("take_0.wav", numSeconds) };

            for (int i = 1; i < count; ++i)
            {
                files.add (folder.getChildFile ("take_" + juce::String (i) + ".wav"));
                files[0].copyFileTo (files[i]);
            }

            return files;
        }

        /** Sixteen to a key, one above the other, all in the engine's memory. */
        void addSamples (const juce::Array<juce::File>& files)
        {
            for (int i = 0; i < files.size(); ++i)
                getLayer().addSample (files[i], i / 16, i / 16, i / 16, 8 * (i % 16), 8 * (i % 16) + 7);

            engine.samplerProcessor.reloadSamples();
            runMessages (200);
        }

        void add2000Samples()    { addSamples (writeTones (2000, 1)); }

        LayerParameters& getLayer()    { return *engine.instrumentParameters.getCurrentPreset()->getLayerParameters (0); }

        /** Into a picture: a window leaves out frames while the display is behind. */
        void draw()    { page.createComponentSnapshot (page.getLocalBounds()); }

        const juce::File folder = juce::File::createTempFile ("bench").getChildFile ("sounds");
        juce::MidiKeyboardState keyboard;
        AudioModuleManager engine { createInstrumentState(), keyboard };
        MappingEditor page { engine.instrumentParameters, keyboard };
        juce::Component window;
    };

    double importFiles()
    {
        SampleWindow scene;
        const auto files = scene.writeTones (500, 12);

        return Benchmark::milliseconds (1, [&]
        {
            scene.page.loadSamples (files);
            scene.draw();
        });
    }

    /** One step with the mouse, and drawing what it changed. */
    double dragZone()
    {
        SampleWindow scene;
        scene.add2000Samples();

        auto& canvas = scene.page.zoneMap.canvas;
        const auto start = canvas.getZoneBounds (200).getCentre().toFloat();
        auto position = start;

        const auto makeEvent = [&]
        {
            return juce::MouseEvent (juce::Desktop::getInstance().getMainMouseSource(), position, juce::ModifierKeys::leftButtonModifier,
                                     0.0f, 0.0f, 0.0f, 0.0f, 0.0f, &canvas, &canvas, {}, start, {}, 1, true);
        };

        canvas.mouseDown (makeEvent());
        runMessages (200);

        return Benchmark::milliseconds (100, [&]
        {
            const auto before = canvas.getZoneBounds (200);
            position += { 6.0f, -1.0f };
            canvas.mouseDrag (makeEvent());
            canvas.createComponentSnapshot (before.getUnion (canvas.getZoneBounds (200)));
        });
    }

    double deleteSamples()
    {
        SampleWindow scene;
        scene.add2000Samples();

        std::vector<int> everyOther;

        for (int i = 0; i < 2000; i += 2)
            everyOther.push_back (i);

        scene.page.zoneMap.canvas.onZonesLassoed (everyOther);

        return Benchmark::milliseconds (1, [&]
        {
            scene.page.deleteSelectedSamples();
            scene.draw();
        });
    }

    /** The longest time for which the click, or anything that follows from it, holds the message thread. */
    double selectLongFile()
    {
        SampleWindow scene;
        scene.addSamples ({ scene.writeTone ("long.wav", 600), scene.writeTone ("short.wav", 1) });

        const auto deliverSome = [] { juce::MessageManager::getInstance()->runDispatchLoopUntil (1); };
        auto longest = Benchmark::milliseconds (1, [&] { scene.page.selectSample (0); });

        for (int i = 0; i < 200 || ! scene.page.sampleEditor.waveformView.isOverviewComplete(); ++i)
            longest = juce::jmax (longest, Benchmark::milliseconds (1, deliverSome));

        return longest;
    }

    /** From an edit of one of 2,000 samples to the first note with its new sound. */
    double hearEdit()
    {
        SampleWindow scene;
        auto files = scene.writeTones (2000, 1);

        for (const auto& file : files)
            file.setLastModificationTime (juce::Time::getCurrentTime() - juce::RelativeTime::hours (1.0));

        scene.addSamples (files);
        scene.getLayer().getSampleParameters (1999)->setKeyRange ({ 127, 127 });
        scene.page.selectSample (1999);

        const auto getLevel = [&]
        {
            juce::AudioBuffer<float> block (2, 512);
            juce::MidiBuffer midi (juce::MidiMessage::noteOn (1, 127, 1.0f)), silence (juce::MidiMessage::allSoundOff (1));
            scene.engine.processAudioWithMidi (block.getArrayOfWritePointers(), 2, 512, midi);
            const auto level = block.getMagnitude (0, 512);

            for (int i = 0; i < 4; ++i)
                scene.engine.processAudioWithMidi (block.getArrayOfWritePointers(), 2, 512, silence);

            return level;
        };

        runMessages (200);
        const auto before = getLevel();

        return Benchmark::milliseconds (1, [&]
        {
            scene.page.sampleEditor.edit ("Normalize", AudioEdits::normalize);
            runMessagesUntil ([&] { return getLevel() > 2.0f * before; });
        });
    }

    Benchmark importing { "mapping/import-500", "ms", importFiles, 3 },
              dragging { "mapping/drag-zone", "ms", dragZone, 3 },
              deleting { "mapping/delete-1000", "ms", deleteSamples, 3 },
              selecting { "mapping/select-long", "ms", selectLongFile, 3 },
              hearing { "mapping/hear-edit", "ms", hearEdit, 3 };
}
