#pragma once

#include "engine/Arpeggiator.h"
#include "engine/voices/VoiceSettings.h"

/** The arpeggiator that a preset's or an ARP module's values describe. Takes what has get (int catalogueIndex) and arpEnabled. */
template <typename Values>
Arpeggiator::Settings readArpeggiatorSettings (const Values& values) noexcept
{
    using voices::bounded, voices::choice;
    constexpr float gates[] { 0.25f, 0.5f, 0.75f, 0.9f, 1.0f };
    const auto gate = values.get (Index::arpGate); // up to 4 a choice, above per cent

    Arpeggiator::Settings settings;
    settings.enabled = values.arpEnabled.load (std::memory_order_relaxed);
    settings.mode = (Arpeggiator::Mode) choice (values.get (Index::arpMode), 5);
    settings.pattern = (Arpeggiator::Pattern) choice (values.get (Index::arpPattern), 4);
    settings.speed = bounded (values.get (Index::arpSpeed), 0.0f, 20.0f);
    settings.octaves = 1 + choice (values.get (Index::arpOctaves), 4);
    settings.steps = 1 << choice (values.get (Index::arpSteps), 8);
    settings.gate = gate > 4.0f ? juce::jmin (1.0f, gate * 0.01f) : gates[choice (gate, 5)];
    settings.swing = bounded (values.get (Index::arpSwing), 0.0f, 100.0f) * 0.01f;
    return settings;
}
