#include "plugin/effects/LevelGuard.h"

void LevelGuard::prepare (double sampleRate) noexcept
{
    holdLength = juce::roundToInt (0.025 * sampleRate); // half a period of 20 Hz: a steady tone gets a steady gain
    riseLength = juce::jmax (1, juce::roundToInt (0.175 * sampleRate));
    reset();
}

void LevelGuard::reset() noexcept
{
    gain = 1.0f;
    holdLeft = 0;
}

void LevelGuard::process (juce::AudioBuffer<float>& buffer, bool isActive) noexcept
{
    const auto numSamples = buffer.getNumSamples();
    const auto numChannels = buffer.getNumChannels();

    if (gain >= 1.0f && (! isActive || buffer.getMagnitude (0, numSamples) <= 1.0f))
        return;

    auto* const* channels = buffer.getArrayOfWritePointers();

    for (int i = 0; i < numSamples; ++i)
    {
        auto peak = 0.0f;

        for (int channel = 0; channel < numChannels; ++channel)
            peak = juce::jmax (peak, std::abs (channels[channel][i]));

        if (isActive && peak * gain > 0.99f && peak > 1.0f)
        {
            gain = juce::jmin (gain, 1.0f / peak);
            holdLeft = holdLength;
            rise = (1.0f - gain) / (float) riseLength;
        }
        else if (holdLeft > 0)
        {
            --holdLeft;
        }
        else
        {
            gain = juce::jmin (1.0f, gain + rise);

            if (isActive && peak * gain > 1.0f)
                gain = 1.0f / peak;
        }

        for (int channel = 0; channel < numChannels; ++channel)
            channels[channel][i] *= gain;
    }
}
