#include "app/MainComponent.h"
#include "bench/Bench.h"
#include "library/templates/NewProjects.h"
#include "model/instrument/DefaultTrees.h"
#include "model/interface/InterfaceTree.h"
#include "projects/InterfaceAssets.h"
#include "services/TreeFiles.h"
#include "tests/support/Messages.h"

namespace
{
    /** The projects are small stand-ins. With VANTREL_FULL_SIZE set they are as large as users make them, and need 10 GB of disk
        and memory.
    */
    const bool isFullSize = juce::SystemStats::getEnvironmentVariable ("VANTREL_FULL_SIZE", {}).isNotEmpty();
    const int numControls = isFullSize ? 807 : 200, numLayers = isFullSize ? 60 : 15, numPictures = 5;
    const int pictureWidth = isFullSize ? 4000 : 800, pictureHeight = isFullSize ? 3000 : 600;
    const int numSamples = isFullSize ? 5000 : 100, numFrames = 168'000;

    constexpr double bytesPerMegabyte = 1024.0 * 1024.0;

    /** Two projects and their files, each made when a measure first asks for it. */
    class Files
    {
    public:
        ~Files()    { folder.deleteRecursively(); }

        static juce::File getInterface()
        {
            static const auto file = get().writeInterface();
            return file;
        }

        static juce::File getInstrument()
        {
            static const auto file = get().writeInstrument();
            return file;
        }

    private:
        Files()    { folder.createDirectory(); }

        static const Files& get()
        {
            static const Files files;
            return files;
        }

        /** Noise, which takes as much room as a photograph. */
        juce::File writePicture (int number) const
        {
            const auto file = folder.getChildFile ("Picture " + juce::String (number) + ".png");
            juce::Image picture (juce::Image::RGB, pictureWidth, pictureHeight, false);
            juce::Random random (number);

            {
                const juce::Image::BitmapData pixels (picture, juce::Image::BitmapData::writeOnly);

                for (int y = 0; y < pictureHeight; ++y)
                    random.fillBitsRandomly (pixels.getLinePointer (y), (size_t) (pictureWidth * pixels.pixelStride));
            }

            juce::FileOutputStream stream (file);
            juce::PNGImageFormat().writeImageToStream (picture, stream);
            return file;
        }

        juce::File writeInterface() const
        {
            auto project = createBlankAppState();
            auto gui = project.getChildWithName (IDs::GUI);
            auto layers = gui.getOrCreateChildWithName (IDs::LAYERS, nullptr);
            gui.setProperty (IDs::guiW, 1600, nullptr).setProperty (IDs::guiH, 1200, nullptr);

            for (int i = 0; i < numLayers; ++i)
                layers.appendChild ({ IDs::LAYER,
                                      { { IDs::layerName, "Layer" },
                                        { IDs::layerVisible, true },
                                        { IDs::layerID, "layer " + juce::String (i) } } },
                                    nullptr);

            for (int i = 0; i < numControls; ++i)
            {
                const auto x = 50 * (i % 30), y = 40 * (i / 30);
                auto control = i < numPictures  ? createStaticImageState (i, 0, 300 * i, 300, 300, 300)
                             : i % 4 == 0       ? createFaderState (i, 0, x, y, 1600, 1200)
                             : i % 4 == 1       ? createLabelState (i, 0, x, y, 1600, 1200, 15.0f, "Label")
                             : i % 4 == 2       ? createButtonState (i, 0, x, y, 1600, 1200)
                                                : createKnobState (i, 0, x, y, 1600, 1200);

                if (i < numPictures)
                    control.setProperty (IDs::staticImageName, "Picture " + juce::String (i), nullptr)
                           .setProperty (IDs::staticImagePath, writePicture (i).getFullPathName(), nullptr);

                gui.appendChild (control.setProperty (IDs::layerID, "layer " + juce::String (i % numLayers), nullptr), nullptr);
            }

            embedInterfaceImages (project); // as the program saves it
            return save (project, "Interface.vntrl");
        }

        juce::File writeInstrument() const
        {
            juce::AudioBuffer<float> noise (2, numFrames);
            juce::Random random (1);

            for (int i = 0; i < numFrames; ++i)
                for (int channel = 0; channel < 2; ++channel)
                    noise.setSample (channel, i, random.nextFloat() - 0.5f);

            const auto first = folder.getChildFile ("0.wav");
            juce::rawToUniquePtr (juce::WavAudioFormat().createWriterFor (first.createOutputStream().release(), 44100.0, 2, 24, {}, 0))
                ->writeFromAudioSampleBuffer (noise, 0, numFrames);

            auto project = createBlankAppState();
            auto layer = project.getChildWithName (IDs::INSTRUMENT).getChildWithName (IDs::PRESET).getChild (0);

            for (int i = 0; i < numSamples; ++i)
            {
                const auto file = folder.getChildFile (juce::String (i) + ".wav");

                if (i > 0)
                    first.copyFileTo (file);

                layer.appendChild (createSampleState (file, i % 128, { i % 128, i % 128 }, { 0, 127 }), nullptr);
            }

            return save (project, "Samples.vntrl");
        }

        juce::File save (const juce::ValueTree& project, const juce::String& name) const
        {
            const auto file = folder.getChildFile (name);
            saveValueTree (project, file);
            return file;
        }

        const juce::File folder = juce::File::createTempFile ("projects");

        /** Not kept: only one measure wants each. */
    public:
        static juce::File writePresets (int numPresets, int numLayersInFirst)
        {
            auto project = createBlankAppState();
            auto instrument = project.getChildWithName (IDs::INSTRUMENT);
            auto first = instrument.getChildWithName (IDs::PRESET);

            for (int i = 1; i < numLayersInFirst; ++i)
                first.appendChild (createLayerState (i, "Layer " + juce::String (i)), nullptr);

            for (int i = 1; i < numPresets; ++i)
            {
                auto preset = createPresetState ("Preset " + juce::String (i));
                preset.appendChild (createLayerState (0, "Default Layer"), nullptr);
                instrument.appendChild (preset, nullptr);
            }

            return get().save (project, juce::String (numPresets) + " presets.vntrl");
        }
    };

    struct Program
    {
        Program()
        {
            window.setContentNonOwned (&main, true);
            window.setVisible (true);
        }

        /** For as long as the user sees a window that doesn't answer. */
        double hold (const std::function<void()>& gesture)
        {
            return Benchmark::milliseconds (1, [&]
            {
                gesture();
                juce::Graphics g { screen };
                main.paintEntireComponent (g, true);
            });
        }

        double open (const juce::File& file)
        {
            return hold ([&]
            {
                main.loadProjectFromFile (file.getFullPathName());
                main.reloadSampler();
            });
        }

        double close()
        {
            return hold ([this]
            {
                main.closeProject();
                main.reloadSampler();
            });
        }

        GUIView& getCanvas()    { return main.getDesigner().getCanvas(); }

        juce::ValueTree project = createGreenDefaultAppState();
        juce::DocumentWindow window { "Vantrel", juce::Colours::black, juce::DocumentWindow::allButtons };
        MainComponent main { project, window };
        juce::Image screen { juce::Image::RGB, 1500, 900, true };
    };

    struct ProgramWithInterface : Program
    {
        ProgramWithInterface()    { open (Files::getInterface()); }
    };

    double openInterface()    { return Program().open (Files::getInterface()); }
    double leaveInterface()   { return ProgramWithInterface().close(); }
    double openSamples()      { return Program().open (Files::getInstrument()); }
    double openLayers()       { return Program().open (Files::writePresets (1, 1000)); }
    double openPresets()      { return Program().open (Files::writePresets (isFullSize ? 50000 : 2000, 1)); }

    double paste()
    {
        ProgramWithInterface program;
        program.getCanvas().selectAllComponents();
        program.getCanvas().copySelectedComponents();
        return program.hold ([&] { program.getCanvas().pasteComponents (0, 0); });
    }

    double undoPaste()
    {
        ProgramWithInterface program;
        program.getCanvas().selectAllComponents();
        program.getCanvas().copySelectedComponents();
        program.getCanvas().pasteComponents (0, 0);
        return program.hold (RUndoManager::undoLast);
    }

    double undoDrag()
    {
        ProgramWithInterface program;
        auto& canvas = program.getCanvas();
        const auto nodes = canvas.getControlNodes();

        for (size_t i = 0; i < 100; ++i)
            canvas.selectComponent (nodes[nodes.size() - 1 - i][IDs::compIndex], true);

        RUndoManager::newTransaction ("Moving knob");

        for (int step = 1; step <= 60; ++step)
            canvas.moveControlTo (nodes.back(), { step, step });

        return program.hold (RUndoManager::undoLast);
    }

    double save()
    {
        ProgramWithInterface program;
        program.main.saveProject();
        return program.hold ([&] { program.main.saveProject(); });
    }

    double switchTestMode()
    {
        ProgramWithInterface program;
        auto slowest = 0.0;

        for (const auto isOn : { true, false })
            slowest = juce::jmax (slowest, program.hold ([&]
            {
                program.getCanvas().setPreviewModeOn (isOn);
                program.getCanvas().setTestModeOn (isOn);
            }));

        return slowest;
    }

    /** Once the samples were in memory. */
    double keepAfterClosing()
    {
        Program program;
        const auto before = Benchmark::residentBytes();
        program.open (Files::getInstrument());
        runMessagesUntil ([&] { return Benchmark::residentBytes() > before + 0.95 * sizeof (float) * 2 * numFrames * numSamples; }, 60000);
        runMessages (500);
        program.close();
        runMessages (3000);
        return Benchmark::residentBytes() / bytesPerMegabyte;
    }

    Benchmark openingInterface { "large/open-interface", "ms", openInterface, 3 };
    Benchmark leavingInterface { "large/leave-interface", "ms", leaveInterface, 3 };
    Benchmark openingSamples { "large/open-samples", "ms", openSamples, 3 };
    Benchmark openingLayers { "large/open-layers", "ms", openLayers, 3 };
    Benchmark openingPresets { "large/open-presets", "ms", openPresets, 3 };
    Benchmark pasting { "large/paste", "ms", paste, 3 };
    Benchmark undoingPaste { "large/undo-paste", "ms", undoPaste, 3 };
    Benchmark undoingDrag { "large/undo-drag", "ms", undoDrag, 3 };
    Benchmark saving { "large/save-unchanged", "ms", save, 3 };
    Benchmark testing { "large/test-mode", "ms", switchTestMode, 3 };
    Benchmark keeping { "large/memory-after-closing", "MB", keepAfterClosing, 1 };
}
