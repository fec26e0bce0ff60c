#include "bench/Bench.h"

#include "model/DefaultTrees.h"
#include "model/IDs.h"
#include "model/InterfaceTree.h"
#include "model/InstrumentParameters.h"
#include "services/TreeFiles.h"

/** A project of 2,000 samples and 500 controls, from its file to the complete model. */
static double measureOpenProject()
{
    auto instrument = createInstrumentState();
    auto layer = instrument.getChildWithName (IDs::PRESET).getChildWithName (IDs::LAYER);

    for (int i = 0; i < 2000; ++i)
        layer.appendChild (createSampleState (juce::File ("/samples/" + juce::String (i) + ".wav"), i % 128, { 0, 127 }, { 0, 127 }), nullptr);

    auto interface = createBlankGUIState();

    for (int i = 0; i < 500; ++i)
        interface.appendChild (createKnobState (i, i, 10, 10, 1000, 600), nullptr);

    const juce::TemporaryFile file (".vntrl");
    saveValueTree ({ IDs::VANTREL_STATE, {}, { instrument, interface } }, file.getFile());

    return Benchmark::milliseconds (1, [&]
    {
        const auto project = loadInstrumentFromDisk (file.getFile());
        const InstrumentParameters model (project.getChildWithName (IDs::INSTRUMENT));
        jassert (model.getAllPresets().front()->getLayerParameters (0)->getNumSamples() == 2000);
    });
}

static Benchmark openProject { "model/open-project", "ms", measureOpenProject };

/** Samples that arrive one by one while three other models follow the tree, as in the running program. */
static Benchmark addSamples { "model/add-2000-samples", "ms", []
{
    auto instrument = createInstrumentState();
    const InstrumentParameters first (instrument), second (instrument), third (instrument);
    auto& layer = *first.getAllPresets().front()->getLayerParameters (0);

    return Benchmark::milliseconds (1, [&]
    {
        for (int i = 0; i < 2000; ++i)
            layer.addSample (juce::File ("/samples/" + juce::String (i) + ".wav"), 60, 0, 127, 0, 127);
    });
} };
