#pragma once

#include "engine/Arpeggiator.h"
#include "engine/voices/VoiceSettings.h"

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

/** An ARP module's. Its gate is one of five choices; what was stored as per cent lies above them. */
template <typename Values>
Arpeggiator::Settings readModuleArpeggiatorSettings (const Values& module) noexcept
{
    constexpr float gates[] { 0.25f, 0.5f, 0.75f, 0.9f, 1.0f };
    auto settings = readArpeggiatorSettings (module);

    if (const auto gate = module.get (Index::arpGate); gate <= 4.0f)
        settings.gate = gates[voices::choice (gate, 5)];

    return settings;
}
