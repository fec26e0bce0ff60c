#include "bench/Bench.h"

#include "model/instrument/DefaultTrees.h"
#include "model/instrument/InstrumentParameters.h"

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
