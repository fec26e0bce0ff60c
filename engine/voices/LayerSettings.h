#pragma once

#include "engine/voices/Envelope.h"
#include "model/LayerValues.h"

namespace voices
{
    /** Factors for left and right at a balance of -1..1: the middle leaves both sides as they are. */
    struct Balance
    {
        explicit Balance (float position) noexcept
            : left (1.0f - bounded (position, 0.0f, 1.0f)), right (1.0f + bounded (position, -1.0f, 0.0f)) {}

        float left, right;
    };

    /** Level and pitch of a layer, read from the scales that project files use. */
    struct LayerSettings
    {
        float gain = 1.0f, balance = 0.0f, semitones = 0.0f;

        static LayerSettings read (const LayerValues&) noexcept;
    };

    /** 0 at -60 dB and below, as the controls show it. */
    float decibelsToFactor (float decibels) noexcept;

    /** The preset's envelope as the layer wants it. */
    Envelope::Settings scaleEnvelope (Envelope::Settings, const LayerValues&) noexcept;
}
