#pragma once

#include <vector>

#include "engine/ModuleValues.h"
#include "engine/sampler/SampleZone.h"
#include "model/LayerValues.h"
#include "model/PresetValues.h"

/** The structure of the selected preset at one moment. Built on the message thread and never changed afterwards; the
    values it refers to are live. A sounding note keeps the snapshot that it plays from, so nothing it reads goes away. */
class EngineSnapshot final : public juce::ReferenceCountedObject
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<EngineSnapshot>;

    struct Layer
    {
        LayerValues::Ptr values;
        std::vector<SampleZone> zones;                                  // samples that can be played
        std::vector<ModuleValues::Ptr> oscillators, lfos, arpeggiators; // in the order of the tree, switched off ones too
    };

    PresetValues::Ptr preset; // never null
    std::vector<Layer> layers;
};
