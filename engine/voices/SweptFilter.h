#pragma once

#include "engine/voices/ControlSteps.h"

namespace voices
{
    /** A stereo filter of 12 dB an octave that an LFO moves. It fades in when it is first wanted and out when it is not. */
    class SweptFilter
    {
    public:
        /** Where the filter stands when the LFO is at its top: the effect rack's own, so it never opens wider than that. */
        struct Range
        {
            bool highPass = false;
            float openFrequency = 20000.0f;

            template <typename Values>
            static Range read (const Values& presetValues) noexcept
            {
                const auto type = choice (presetValues.get (Index::filterType), 3);
                return { type == 2, type == 0 ? 20000.0f : bounded (presetValues.get (Index::filterCutoff), 20.0f, 20000.0f) };
            }
        };

        void prepare (double newSampleRate) noexcept;
        void reset() noexcept;

        /** False while the filter would change nothing: then process need not be called. */
        bool isNeeded (const Modulation& modulation) const noexcept     { return modulation.usesFilter || wet > 0.0f; }

        /** Sets where it stands at the end of the next samples, and filters them. */
        void startStep (const Range&, const Modulation&, int samplesInStep) noexcept;
        void process (float* left, float* right, int numSamples) noexcept;

        /** Right after the first startStep of a sound that only begins: a fade would let its start through unfiltered. */
        void skipFadeIn() noexcept
        {
            wet = 1.0f;
            wetPerSample = 0.0f;
        }

    private:
        struct Coefficients { float a1 = 1.0f, a2 = 0.0f, a3 = 0.0f; };
        struct State { float first = 0.0f, second = 0.0f; };

        Coefficients now, perSample;
        State states[2];
        double sampleRate = 44100.0;
        float wet = 0.0f, wetPerSample = 0.0f, highPass = 0.0f, highPassPerSample = 0.0f;
    };
}
