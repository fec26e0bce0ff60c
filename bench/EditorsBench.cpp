#include "app/MainComponent.h"
#include "bench/Bench.h"
#include "library/templates/NewProjects.h"
#include "model/instrument/DefaultTrees.h"

namespace
{
    /** Through the built-in presets, each seen for the first time, with all that the selection sets off. */
    double switchPresets()
    {
        auto project = createGreenDefaultAppState();
        juce::DocumentWindow window { "Vantrel", juce::Colours::black, juce::DocumentWindow::allButtons };
        MainComponent main { project, window };
        window.setContentNonOwned (&main, true);
        window.setVisible (true);
        main.setPage (AppNavigation::fxEditorPage);

        InstrumentParameters instrument { project.getChildWithName (IDs::INSTRUMENT) };

        return Benchmark::milliseconds (instrument.getNumPresets() - 1, [&]
        {
            instrument.selectPreset ((instrument.getSelectedPresetIndex() + 1) % instrument.getNumPresets());
        });
    }

    double rebuildLayers()
    {
        InstrumentParameters instrument { createInstrumentState() };
        SynthEditor editor { instrument };
        editor.deleteLayer (0);

        for (int layer = 0; layer < 16; ++layer)
        {
            editor.createNewLayer ("New Layer");

            for (const auto* type : { "OSC", "OSC", "LFO", "ARP" })
                editor.addModuleToLayer (layer, type);
        }

        juce::DocumentWindow window { "Vantrel", juce::Colours::black, juce::DocumentWindow::allButtons };
        const ApplicationLook look { window };
        editor.leftTabs.setSize (300, 800);
        window.setContentNonOwned (&editor.leftTabs, true);
        window.setVisible (true);
        editor.loadExistingLayers();

        return Benchmark::milliseconds (5, [&editor] { editor.loadExistingLayers(); });
    }

    Benchmark switchPreset { "editors/switch-preset", "ms", switchPresets };
    Benchmark sixteenLayers { "editors/layers-16", "ms", rebuildLayers };
}
