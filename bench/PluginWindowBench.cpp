#include "bench/Bench.h"
#include "model/IDs.h"
#include "model/instrument/Catalogue.h"
#include "model/interface/InterfaceTree.h"
#include "plugin/interface/PluginEditor.h"
#include "resources/DefaultAssets.h"

#include <ctime>

namespace
{
    /** An interface with 200 controls on layers of their own, as a user would build a large one. */
    juce::ValueTree createLargeInterface()
    {
        constexpr int numControls = 200, numColumns = 20;

        auto gui = createGUIState();
        auto layers = gui.getOrCreateChildWithName (IDs::LAYERS, nullptr);
        gui.setProperty (IDs::guiW, 1400, nullptr).setProperty (IDs::guiH, 900, nullptr);

        for (int i = 0; i < numControls; ++i)
        {
            const auto x = 65 * (i % numColumns), y = 80 * (i / numColumns);
            auto control = i == 0      ? createVisualEQState (i, 0, x, y, 1400, 900)
                         : i < 5       ? createMeterState (i, 0, x, y, 1400, 900)
                         : i < 8       ? createDropDownState (i, 0, x, y, 1400, 900)
                         : i % 5 == 0  ? createFaderState (i, 0, x, y, 1400, 900)
                         : i % 5 == 1  ? createLabelState (i, 0, x, y, 1400, 900, 15.0f, "Label")
                         : i % 5 == 2  ? createButtonState (i, 0, x, y, 1400, 900)
                                       : createKnobState (i, 0, x, y, 1400, 900);

            const auto layerID = "layer_" + juce::String (i);
            layers.appendChild ({ IDs::LAYER, { { IDs::layerID, layerID } } }, nullptr);
            control.setProperty (IDs::layerID, layerID, nullptr);

            if (! control.hasProperty (IDs::linkID) || control.hasType (IDs::KNOB))
                control.setProperty (IDs::linkID, instIDs[(size_t) (i % numInstParams)].toString(), nullptr);

            gui.appendChild (control, nullptr);
        }

        return gui;
    }

    struct Instance
    {
        Instance()
        {
            installDefaultAssets();
            plugin.guiStateTree = createLargeInterface();
        }

        void openOnScreen()
        {
            editor.reset (plugin.createEditor());
            editor->setVisible (true);
            editor->addToDesktop (0);
        }

        ExportedPluginProcessor plugin;
        std::unique_ptr<juce::AudioProcessorEditor> editor;
    };

    /** Until it has been drawn for the first time. */
    double openWindow()
    {
        Instance instance;

        return Benchmark::milliseconds (1, [&]
        {
            const std::unique_ptr<juce::AudioProcessorEditor> editor (instance.plugin.createEditor());
            editor->createComponentSnapshot (editor->getLocalBounds());
        });
    }

    /** In per cent of a core. */
    double measureMessageLoop()
    {
        constexpr auto seconds = 3.0;
        const auto before = std::clock();
        juce::MessageManager::getInstance()->runDispatchLoopUntil ((int) (1000.0 * seconds));
        return 100.0 * (double) (std::clock() - before) / CLOCKS_PER_SEC / seconds;
    }

    /** What the windows add to a message loop in which nothing else happens, while nothing changes in them. */
    double keepWindowsOpen()
    {
        const auto loopAlone = measureMessageLoop();
        std::vector<Instance> instances (20);

        for (auto& instance : instances)
            instance.openOnScreen();

        juce::MessageManager::getInstance()->runDispatchLoopUntil (3000); // everything is drawn
        return measureMessageLoop() - loopAlone;
    }

    Benchmark opening { "plugin/open-window", "ms", openWindow };
    Benchmark idling { "plugin/20-windows", "%", keepWindowsOpen, 1 };
}
