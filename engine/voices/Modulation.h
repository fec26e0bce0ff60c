#pragma once

#include "engine/voices/Lfo.h"

namespace voices
{
    /** What LFOs and the pitch wheel do to a note at one moment. Effects of several add up; gains multiply. */
    struct Modulation
    {
        float semitones = 0.0f;
        float balance = 0.0f;                           // -1..1, added to the note's own
        float gain = 1.0f;
        float pulseWidth = 0.0f;                        // added to the share of a square wave
        float firstSource = 1.0f, otherSources = 1.0f;  // gains of the first oscillator or sample of a note and of the rest
        float filterOctaves = 0.0f;                     // how far the filter has closed
        bool usesFilter = false;

        void add (const LfoSettings&, float lfoValue) noexcept;
        void add (const Modulation&) noexcept;
    };
}
