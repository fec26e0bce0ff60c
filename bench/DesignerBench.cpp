#include "bench/Bench.h"
#include "designer/GUIDesigner.h"
#include "designer/inspector/UIEditor.h"
#include "designer/tools/arranging/AlignmentActions.h"
#include "library/templates/NewProjects.h"
#include "model/instrument/Catalogue.h"
#include "model/instrument/InstrumentParameters.h"
#include "model/interface/InterfaceTree.h"
#include "services/RUndoManager.h"

namespace
{
    /** A project whose interface has 500 controls on layers of their own; the first 300 drive a parameter. */
    juce::ValueTree createLargeProject()
    {
        constexpr int numControls = 500, numLinked = 300, numColumns = 25;

        auto project = createBlankAppState();
        auto gui = project.getChildWithName (IDs::GUI);
        auto layers = gui.getOrCreateChildWithName (IDs::LAYERS, nullptr);
        gui.setProperty (IDs::guiW, 1600, nullptr).setProperty (IDs::guiH, 1200, nullptr);

        for (int i = 0; i < numControls; ++i)
        {
            const auto x = 60 * (i % numColumns), y = 55 * (i / numColumns);
            auto control = i % 5 == 0 ? createFaderState (i, 0, x, y, 1600, 1200)
                         : i % 5 == 1 ? createLabelState (i, 0, x, y, 1600, 1200, 15.0f, "Label")
                                      : createKnobState (i, 0, x, y, 1600, 1200);
            const auto layerID = "layer_" + juce::Uuid().toString();
            layers.appendChild (
                { IDs::LAYER, { { IDs::layerName, "Layer" }, { IDs::layerVisible, true }, { IDs::layerID, layerID } } },
                nullptr);
            control.setProperty (IDs::layerID, layerID, nullptr);

            if (i < numLinked)
                control.setProperty (IDs::linkID,
                                     i % 3 == 0 ? "veq:band:2:gain" : instIDs[(size_t) (i % numInstParams)].toString(),
                                     nullptr);

            gui.appendChild (control, nullptr);
        }

        return project;
    }

    struct LargePage
    {
        juce::ValueTree project = createLargeProject(), gui = project.getChildWithName (IDs::GUI);
        InstrumentParameters instrument { project.getChildWithName (IDs::INSTRUMENT) };
        juce::MidiKeyboardState keyboardState;
        GUIDesigner page { project, instrument, keyboardState };
    };

    /** One step with the mouse: what it changes and, where there is a display, what the window then draws. */
    double dragSelection()
    {
        LargePage large;
        large.page.setSize (1600, 1200);

        if (! juce::Desktop::getInstance().getDisplays().displays.isEmpty())
        {
            large.page.setVisible (true);
            large.page.addToDesktop (0);
        }

        auto& canvas = large.page.getCanvas();
        const auto nodes = canvas.getControlNodes();

        for (size_t i = 0; i < 100; ++i)
            canvas.selectComponent (nodes[5 * i][IDs::compIndex], true);

        RUndoManager::newTransaction ("Moving knob");
        const auto dragged = nodes.front();
        int step = 0;

        const auto draw = [&]
        {
            if (auto* window = large.page.getPeer())
                window->performAnyPendingRepaintsNow();
        };

        draw();

        const auto time = Benchmark::milliseconds (50, [&]
        {
            ++step;
            canvas.moveControlTo (dragged, { step, step });
            draw();
        });

        RUndoManager::get()->clearUndoHistory();
        return time;
    }

    double pollLinks()
    {
        LargePage large;
        ParameterLinkHandler links { large.page.getCanvas().getGUIState(), large.instrument.getCurrentPreset()->getPresetState() };
        links.onValue = [&] (const juce::ValueTree& node, float value)
        {
            if (auto* control = large.page.getCanvas().findControl (node))
                control->setParameterValue (value);
        };

        return Benchmark::milliseconds (100, [&] { links.updateAllComponents(); });
    }

    double openPage()
    {
        const auto project = createLargeProject();
        InstrumentParameters instrument { project.getChildWithName (IDs::INSTRUMENT) };
        juce::MidiKeyboardState keyboardState;

        return Benchmark::milliseconds (1, [&] { GUIDesigner page { project, instrument, keyboardState }; });
    }

    /** Until the rows stand, without the wait for the inspector's timer. */
    double selectKnob()
    {
        LargePage large;
        auto& canvas = large.page.getCanvas();
        UIEditor inspector (canvas);
        inspector.setSize (400, 800);

        const auto nodes = canvas.getControlNodes();
        size_t round = 0;

        return Benchmark::milliseconds (20, [&]
        {
            canvas.selectComponent (nodes[2 + 5 * round++][IDs::compIndex], false);
            inspector.updateProperties();
        });
    }

    /** The slowest of: the last control, the back half, and that half when all share one layer. */
    double bringToFront()
    {
        auto slowest = 0.0;

        for (const auto& [numSelected, shareLayer] : { std::pair<size_t, bool> { 1, false }, { 250, false }, { 250, true } })
        {
            LargePage large;
            auto& canvas = large.page.getCanvas();
            auto nodes = canvas.getControlNodes();

            for (size_t i = nodes.size() - numSelected; i < nodes.size(); ++i)
            {
                canvas.selectComponent (nodes[i][IDs::compIndex], true);

                if (shareLayer)
                    nodes[i].setProperty (IDs::layerID, nodes.back()[IDs::layerID], nullptr);
            }

            const auto restack = [&] { applyAlignmentAction (canvas, AlignmentToolbar::bringToFront); };
            slowest = juce::jmax (slowest, Benchmark::milliseconds (1, restack));
            RUndoManager::get()->clearUndoHistory();
        }

        return slowest;
    }

    Benchmark selecting { "designer/select", "ms", selectKnob };
    Benchmark stacking { "designer/to-front", "ms", bringToFront };
    Benchmark drag { "designer/drag-100-of-500", "ms", dragSelection };
    Benchmark polling { "designer/link-poll", "ms", pollLinks };
    Benchmark opening { "designer/open-page", "ms", openPage };
}
