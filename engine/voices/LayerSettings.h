#pragma once

#include "engine/voices/Envelope.h"
#include "model/instrument/LayerValues.h"

namespace voices
{
    /** How loud both sides are at a balance of -1..1: the middle leaves them alone, the ends silence the other side. */
    struct StereoGain
    {
        float left = 1.0f, right = 1.0f;

        static StereoGain atBalance (float balance) noexcept
        {
            return { bounded (1.0f - balance, 0.0f, 1.0f), bounded (1.0f + balance, 0.0f, 1.0f) };
        }

        StereoGain operator* (StereoGain other) const noexcept  { return { left * other.left, right * other.right }; }
        StereoGain operator* (float gain) const noexcept        { return { left * gain, right * gain }; }
    };

    /** Decibels to a factor; -60 is silence, as on every fader of a layer or sample. */
    inline float getGain (float decibels) noexcept
    {
        return decibels > -60.0f ? std::exp (bounded (decibels, -60.0f, 24.0f) * 0.115129255f) : 0.0f;
    }

    /** A layer's level and balance. Projects hold them on two scales each, told apart by their size. */
    inline StereoGain getMix (const LayerValues& layer) noexcept
    {
        const auto gain = layer.gain.load (std::memory_order_relaxed);      // up to 0 decibels, above a factor
        const auto pan = layer.pan.load (std::memory_order_relaxed);        // below 1 a share, else per cent

        return StereoGain::atBalance (std::abs (pan) < 1.0f ? pan : pan * 0.01f)
                * (gain > 0.0f ? juce::jmin (1.0f, gain) : getGain (gain));
    }

    /** The preset's envelope as the layer's percentages shape it. */
    inline Envelope::Settings shapeEnvelope (const Envelope::Settings& preset, const LayerValues& layer) noexcept
    {
        return preset.scaled (layer.attackPct.load (std::memory_order_relaxed), layer.decayPct.load (std::memory_order_relaxed),
                              layer.sustainPct.load (std::memory_order_relaxed), layer.releasePct.load (std::memory_order_relaxed));
    }
}
