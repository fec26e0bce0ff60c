#include "bench/Bench.h"
#include "library/templates/NewProjects.h"
#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"
#include "model/instrument/InstrumentParameters.h"
#include "model/interface/InterfaceTree.h"
#include "projects/ProjectTree.h"
#include "services/TreeFiles.h"

namespace
{
    /** 2,000 samples in 8 layers, 500 controls. */
    void createLargeProject (const juce::File& file)
    {
        auto project = createBlankAppState();
        auto gui = project.getChildWithName (IDs::GUI);
        auto preset = project.getChildWithName (IDs::INSTRUMENT).getChildWithName (IDs::PRESET);

        for (int i = 0; i < 500; ++i)
            gui.appendChild (createKnobState (i, i + 3, 20 * (i % 40), 30 * (i / 40), 1000, 600), nullptr);

        for (int layer = 0; layer < 8; ++layer)
        {
            if (layer > 0)
                preset.appendChild (createLayerState (layer, "Layer " + juce::String (layer)), nullptr);

            for (int i = 0; i < 250; ++i)
                preset.getChild (layer).appendChild (
                    createSampleState (file.getSiblingFile ("Piano " + juce::String (i) + ".wav"), i / 2,
                                       { i / 2, i / 2 }, { 0, 127 }),
                    nullptr);
        }

        saveValueTree (project, file);
    }

    /** From the file to a model on which engine and designer can go on, in the tree that they hold already. */
    double measureOpening()
    {
        const juce::TemporaryFile file { ".vntrl" };
        createLargeProject (file.getFile());

        auto live = createGreenDefaultAppState();
        const InstrumentParameters model { live.getChildWithName (IDs::INSTRUMENT) };

        return Benchmark::milliseconds (1, [&] { replaceProjectContent (live, loadInstrumentFromDisk (file.getFile())); });
    }
}

static Benchmark openProject { "model/open-project", "ms", measureOpening };
