#include "engine/voices/Modulation.h"

namespace voices
{
    void Modulation::add (const LfoSettings& settings, float lfoValue) noexcept
    {
        const auto depth = settings.depth;
        const auto fall = 0.5f * depth * (1.0f - lfoValue); // 0 at the top of the wave, depth at its bottom

        switch (settings.routing)
        {
            case LfoSettings::Routing::none:            break;
            case LfoSettings::Routing::pitch:           semitones += 12.0f * depth * depth * lfoValue; break;
            case LfoSettings::Routing::pan:             balance += depth * lfoValue; break;
            case LfoSettings::Routing::filter:          filterOctaves += 5.0f * fall; usesFilter = true; break;
            case LfoSettings::Routing::volume:          gain *= 1.0f - fall; break;
            case LfoSettings::Routing::pulseWidth:      pulseWidth += 0.45f * depth * lfoValue; break;
            case LfoSettings::Routing::sourceMix:       firstSource *= 1.0f - fall; otherSources *= 1.0f - depth + fall; break;
            case LfoSettings::Routing::ringModulation:  gain *= 1.0f - depth + depth * lfoValue; break;
        }
    }

    void Modulation::add (const Modulation& other) noexcept
    {
        semitones += other.semitones;
        balance += other.balance;
        gain *= other.gain;
        pulseWidth += other.pulseWidth;
        firstSource *= other.firstSource;
        otherSources *= other.otherSources;
        filterOctaves += other.filterOctaves;
        usesFilter = usesFilter || other.usesFilter;
    }
}
