#pragma once

#include <array>

#include "engine/EngineSnapshot.h"
#include "engine/voices/ControlSteps.h"

/** The LFO modules of all layers. They run freely: notes that start later join them where they are. */
class ModuleLfos
{
public:
    void prepare (double sampleRate, int maximumBlockSize);

    /** Audio thread, while nothing sounds: all begin anew. */
    void restart() noexcept;

    /** Audio thread, once a block and before the notes. */
    void process (const EngineSnapshot&, const voices::ControlClock&, int numSamples) noexcept;

    /** What a layer's LFOs do at the end of this control step. The layer may be one of an older snapshot. */
    voices::Modulation getModulation (const EngineSnapshot::Layer&, juce::int64 step) noexcept;

private:
    struct Module
    {
        const PresetValues* identity = nullptr; // may be gone: the layers at hand lead to the values
        voices::LfoSettings settings;
        voices::Lfo lfo;
        voices::StepValues<float> steps;
        juce::int64 nextStep = 0;
    };

    Module* advance (const PresetValues&, juce::int64 step) noexcept;

    std::array<Module, 64> modules; // more LFOs do nothing
    juce::int64 firstStep = 0;      // of the present block
    double rate = 44100.0;
};
