#include "engine/synth/ModuleLfos.h"

void ModuleLfos::prepare (double sampleRate, int maximumBlockSize)
{
    rate = sampleRate;

    for (auto& module : modules)
    {
        module.values = nullptr;
        module.steps.prepare (maximumBlockSize);
    }
}

void ModuleLfos::process (const EngineSnapshot& snapshot, const voices::ControlClock& clock, int numSamples) noexcept
{
    for (const auto& layer : snapshot.layers)
    {
        for (const auto& values : layer.lfos)
        {
            auto* module = find (values.get());

            if (module == nullptr)
            {
                module = find (nullptr);

                if (module == nullptr)
                    continue;

                module->values = values;
                module->lfo = {};
                module->lfo.prepare (rate);
            }

            module->isWanted = true;
        }
    }

    for (auto& module : modules)
    {
        if (module.values == nullptr)
            continue;

        if (! module.isWanted) // gone from the preset, and no old note reads it any more
        {
            module.values = nullptr;
            continue;
        }

        module.isWanted = false;
        module.settings = voices::LfoSettings::read (*module.values);

        for (int start = clock.getFirstStart(); start < numSamples; start += voices::controlStep)
            module.steps[clock.getStep (start)] = module.lfo.advance (module.settings, voices::controlStep);
    }
}

voices::Modulation ModuleLfos::getModulation (const EngineSnapshot::Layer& layer, juce::int64 step) noexcept
{
    voices::Modulation modulation;

    for (const auto& values : layer.lfos)
    {
        if (auto* module = find (values.get()))
        {
            module->isWanted = true;
            modulation.add (module->settings, module->steps[step]);
        }
    }

    return modulation;
}

ModuleLfos::Module* ModuleLfos::find (const PresetValues* values) noexcept
{
    for (auto& module : modules)
        if (module.values.get() == values)
            return &module;

    return nullptr;
}
