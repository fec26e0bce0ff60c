#pragma once

#include "engine/sampler/RoundRobin.h"
#include "model/instrument/LayerValues.h"
#include "model/instrument/PresetValues.h"

/** The structure of the selected preset at one moment. Built on the message thread and never changed afterwards; the
    values it refers to are live. A sounding note keeps the snapshot that it plays from, so nothing it reads goes away. */
class EngineSnapshot final : public juce::ReferenceCountedObject
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<EngineSnapshot>;

    struct Layer
    {
        bool answers (int key) const noexcept    { return key >= values->keyStart && key <= values->keyEnd; }

        LayerValues::Ptr values;
        std::vector<SampleZone> zones; // samples that can be played
        RoundRobin roundRobin;         // the sampler's own

        /** The modules in the order of the tree, switched off ones too. They have the same parameters as the preset's own
            oscillator, LFO and arpeggiator, and so the same indices. */
        std::vector<PresetValues::Ptr> oscillators, lfos, arpeggiators;
    };

    PresetValues::Ptr preset; // never null
    std::vector<Layer> layers;
    bool needsSynthesiser = false; // there are oscillators in the layers and no sample

    //==============================================================================
    struct Place
    {
        const SampleValues* values;
        const Layer* layer;
        const SampleZone* zone;
    };

    /** Once all layers are there. */
    void indexZones();

    /** Where a sample stands in this structure; null when it doesn't. */
    const Place* find (const SampleValues&) const noexcept;

private:
    std::vector<Place> places; // sorted by values
};
