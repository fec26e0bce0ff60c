#pragma once

#include "engine/Arpeggiator.h"
#include "engine/voices/VoiceSettings.h"
#include "model/instrument/SynthModules.h"

/** The arpeggiator that a preset's values describe. Takes what has get (int catalogueIndex) and arpEnabled. */
template <typename Values>
Arpeggiator::Settings readArpeggiatorSettings (const Values& values) noexcept
{
    using voices::bounded, voices::choice;

    Arpeggiator::Settings settings;
    settings.enabled = values.arpEnabled.load (std::memory_order_relaxed);
    settings.mode = (Arpeggiator::Mode) choice (values.get (Index::arpMode), 5);
    settings.pattern = (Arpeggiator::Pattern) choice (values.get (Index::arpPattern), 4);
    settings.speed = bounded (values.get (Index::arpSpeed), 0.0f, 20.0f);
    settings.octaves = 1 + choice (values.get (Index::arpOctaves), 4);
    settings.steps = 1 << choice (values.get (Index::arpSteps), 8);
    settings.gate = bounded (values.get (Index::arpGate), 1.0f, 100.0f) * 0.01f; // at 0 nothing would sound
    settings.swing = bounded (values.get (Index::arpSwing), 0.0f, 100.0f) * 0.01f;
    return settings;
}

template <typename Values>
Arpeggiator::Settings readModuleArpeggiatorSettings (const Values& module) noexcept
{
    auto settings = readArpeggiatorSettings (module);
    settings.gate = voices::bounded (getModuleGate (module.get (Index::arpGate)), 1.0f, 100.0f) * 0.01f;
    return settings;
}
