#pragma once

#include "engine/voices/VoiceSettings.h"

namespace voices
{
    struct LfoSettings
    {
        enum class Shape { sine, saw, square, triangle, random, noise, sampleAndHold, sineAndSaw };
        enum class Routing { none, pitch, pan, filter, volume, pulseWidth, sourceMix, ringModulation };

        Shape shape = Shape::sine;
        Routing routing = Routing::none;
        float rate = 1.0f;  // Hz
        float depth = 0.0f; // 0..1

        /** Takes a preset's or an LFO module's values. */
        template <typename Values>
        static LfoSettings read (const Values& values) noexcept
        {
            return { (Shape) choice (values.get (Index::lfoType), 8),
                     (Routing) choice (values.get (Index::lfoRouting), 8),
                     bounded (values.get (Index::lfoRate), 0.001f, 20.0f),
                     bounded (values.get (Index::lfoDepth), 0.0f, 100.0f) * 0.01f };
        }
    };

    /** A free-running oscillator for modulation, -1..1. Its jumps take 2 ms, so that nothing it moves clicks. */
    class Lfo
    {
    public:
        void prepare (double newSampleRate) noexcept;

        /** Returns the value after that many samples. */
        float advance (const LfoSettings&, int numSamples) noexcept;

    private:
        float getShape (LfoSettings::Shape, float cyclesPassed) noexcept;

        juce::Random random { 1 };
        double sampleRate = 44100.0, phase = 0.0;
        float value = 0.0f, target = 0.0f, previousTarget = 0.0f, noise = 0.0f;
        bool isFirst = true;
    };
}
