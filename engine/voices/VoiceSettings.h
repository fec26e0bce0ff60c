#pragma once

#include "model/instrument/Catalogue.h"

namespace voices
{
    /** Also tames values that are no number: they count as the lowest. */
    constexpr float bounded (float value, float lowest, float highest) noexcept
    {
        return value > lowest ? (value < highest ? value : highest) : lowest;
    }

    /** Position in a list of choices, whatever the project file holds. */
    constexpr int choice (float value, int numChoices) noexcept
    {
        return (int) (bounded (value, 0.0f, (float) (numChoices - 1)) + 0.5f);
    }

    /** How a preset plays its notes: sampler and synthesiser obey the same settings. */
    struct VoiceSettings
    {
        enum class Mode { mono, poly, legato };

        Mode mode = Mode::poly;
        int numVoices = 32;
        float glideSeconds = 0.0f;

        /** Audio thread. Takes what has get (int catalogueIndex). */
        template <typename Values>
        static VoiceSettings read (const Values& values) noexcept
        {
            return { (Mode) choice (values.get (Index::synthMode), 3),
                     (int) bounded (values.get (Index::numVoices), 1.0f, 32.0f),
                     bounded (values.get (Index::glideTime), 0.0f, 8.0f) };
        }
    };
}
