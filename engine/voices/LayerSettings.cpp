/*
 * Turns a layer's stored values into bounded factors, and scales an envelope by the layer's
 * percentages.
 */
#include "engine/voices/LayerSettings.h"

namespace voices
{
    float decibelsToFactor (float decibels) noexcept
    {
        return decibels > -60.0f ? std::pow (10.0f, 0.05f * juce::jmin (decibels, 12.0f)) : 0.0f;
    }

    LayerSettings LayerSettings::read (const LayerValues& values) noexcept
    {
        // Each is loaded once, so that the test of its scale and its use see the same number. A
        // gain of 0 counts as decibels and gives 1, and a pan of 50 becomes 0.5.
        const auto gain = values.gain.load(), pan = values.pan.load();

        // Generated presets hold a factor instead of decibels, and a share instead of per cent
        return { gain > 0.0f ? juce::jmin (gain, 1.0f) : decibelsToFactor (gain),
                 bounded (std::abs (pan) < 1.0f ? pan : pan * 0.01f, -1.0f, 1.0f),
                 bounded (values.pitchShift, -48.0f, 48.0f) };
    }

    Envelope::Settings scaleEnvelope (Envelope::Settings settings, const LayerValues& layer) noexcept
    {
        const auto share = [] (float percent) { return bounded (percent, 0.0f, 200.0f) * 0.01f; };

        settings.attack *= share (layer.attackPct);
        settings.decay *= share (layer.decayPct);
        // A sustain of 0.8 at 150 per cent would be 1.2, so it stops at 1.
        settings.sustain = juce::jmin (1.0f, settings.sustain * share (layer.sustainPct));
        settings.release *= share (layer.releasePct);
        return settings;
    }
}
