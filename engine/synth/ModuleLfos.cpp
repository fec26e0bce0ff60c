#include "engine/synth/ModuleLfos.h"

void ModuleLfos::prepare (double sampleRate, int maximumBlockSize)
{
    rate = sampleRate;

    for (auto& module : modules)
        module.steps.prepare (maximumBlockSize);

    restart();
}

void ModuleLfos::restart() noexcept
{
    for (auto& module : modules)
        module.identity = nullptr;
}

void ModuleLfos::process (const EngineSnapshot& snapshot, const voices::ControlClock& clock, int numSamples) noexcept
{
    firstStep = clock.getStep (0);

    for (const auto& layer : snapshot.layers)
        for (const auto& values : layer.lfos)
            advance (*values, clock.getStep (numSamples - 1));
}

voices::Modulation ModuleLfos::getModulation (const EngineSnapshot::Layer& layer, juce::int64 step) noexcept
{
    voices::Modulation modulation;

    for (const auto& values : layer.lfos)
        if (const auto* module = advance (*values, step))
            modulation.add (module->settings, module->steps[step]);

    return modulation;
}

ModuleLfos::Module* ModuleLfos::advance (const PresetValues& values, juce::int64 step) noexcept
{
    auto module = std::find_if (modules.begin(), modules.end(), [&] (const Module& m) { return m.identity == &values; });

    if (module == modules.end())
    {
        // One that neither the preset nor a sounding note has read in the last block
        module = std::find_if (modules.begin(), modules.end(),
                               [this] (const Module& m) { return m.identity == nullptr || m.nextStep < firstStep; });

        if (module == modules.end())
            return nullptr;

        module->identity = &values;
        module->nextStep = firstStep;
        module->lfo = {};
        module->lfo.prepare (rate);
    }

    module->nextStep = juce::jmax (module->nextStep, firstStep); // it stood still while the synthesiser was off

    if (module->nextStep <= step)
        module->settings = voices::LfoSettings::read (values);

    for (; module->nextStep <= step; ++module->nextStep)
        module->steps[module->nextStep] = module->lfo.advance (module->settings, voices::controlStep);

    return &*module;
}
