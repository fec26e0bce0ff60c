#pragma once

#include <array>

#include "engine/EngineSnapshot.h"
#include "engine/voices/ControlSteps.h"

/** The LFO modules of all layers. They run freely: notes that start later join them where they are. */
class ModuleLfos
{
public:
    void prepare (double sampleRate, int maximumBlockSize);

    /** Audio thread, once a block and before the notes. */
    void process (const EngineSnapshot&, const voices::ControlClock&, int numSamples) noexcept;

    /** What a layer's LFOs do at the end of this control step. */
    voices::Modulation getModulation (const EngineSnapshot::Layer&, juce::int64 step) noexcept;

private:
    struct Module
    {
        PresetValues::Ptr values; // null when the place is free
        voices::LfoSettings settings;
        voices::Lfo lfo;
        voices::StepValues<float> steps;
        bool isWanted = false;
    };

    Module* find (const PresetValues*) noexcept;

    std::array<Module, 64> modules; // more LFOs do nothing
    double rate = 44100.0;
};
