#pragma once

#include "engine/voices/VoiceSettings.h"

namespace voices
{
    /** Attack, decay, sustain and release of one note. It is computed in steps; the voice joins them with straight lines:

            const auto from = envelope.getLevel();
            const auto to = envelope.advance (numSamples);
    */
    class Envelope
    {
    public:
        struct Settings
        {
            float attack = 0.01f, decay = 0.1f, sustain = 1.0f, release = 0.1f; // seconds; sustain 0..1

            bool operator== (const Settings&) const = default;

            template <typename Values>
            static Settings read (const Values& values) noexcept
            {
                return { bounded (values.get (Index::attack), 0.0f, 10.0f), bounded (values.get (Index::decay), 0.0f, 10.0f),
                         bounded (values.get (Index::sustain), 0.0f, 1.0f), bounded (values.get (Index::release), 0.0f, 10.0f) };
            }

            /** Takes per cent of each. */
            Settings scaled (float attackPct, float decayPct, float sustainPct, float releasePct) const noexcept
            {
                const auto factor = [] (float percent) { return bounded (percent, 0.0f, 200.0f) * 0.01f; };
                return { attack * factor (attackPct), decay * factor (decayPct),
                         juce::jmin (1.0f, sustain * factor (sustainPct)), release * factor (releasePct) };
            }
        };

        /** What a stolen or silenced note takes to fade out. */
        static constexpr float stealSeconds = 0.005f;

        void prepare (double newSampleRate) noexcept;

        /** Heard at the next step, also while the note sounds. A release takes at least 3 ms. */
        void setSettings (const Settings&) noexcept;

        /** Rises from this level; with no attack time it is at the top at once. */
        void start (float fromLevel = 0.0f) noexcept;
        void release() noexcept;
        void fadeOut (float seconds = stealSeconds) noexcept;

        /** Ends a step early: the voice tells the level that its straight line had reached. What came later in the step,
            such as the end of the note, is still to come. */
        void cutStep (float newLevel) noexcept
        {
            level = newLevel;
            stage = stageAtStepStart;
        }

        /** Returns the level after that many samples. */
        float advance (int numSamples) noexcept;

        float getLevel() const noexcept     { return level; }
        bool isActive() const noexcept      { return stage != Stage::idle; }
        bool isReleasing() const noexcept   { return stage >= Stage::release; }

    private:
        enum class Stage { idle, attack, hold, release, fade };

        struct Curve // exponential, computed for the step that is asked for most
        {
            void set (float seconds, double rate) noexcept;
            float over (int numSamples) const noexcept;

            float perSampleLog = 0.0f, perStep = 0.0f;
        };

        void updateCurves() noexcept;

        Settings settings;
        Curve decayCurve, releaseCurve;
        double sampleRate = 44100.0;
        float level = 0.0f, attackPerSample = 1.0f, fadePerSample = 0.0f, lastLinearLevel = 0.0f, releaseTail = 0.0f;
        Stage stage = Stage::idle, stageAtStepStart = Stage::idle;
    };
}
