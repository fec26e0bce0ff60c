#include "plugin/BypassFade.h"

void BypassFade::prepare (double sampleRate)
{
    constexpr auto seconds = 0.01;
    length = juce::jmax (1, juce::roundToInt (seconds * sampleRate));
    dry.setSize (2, length);
    isFresh = true;
}

/** Returns in how many samples the effects are heard. */
int BypassFade::fadeInput (juce::AudioBuffer<float>& buffer, bool shouldBypass) noexcept
{
    if (std::exchange (isFresh, false))
        input = output = shouldBypass ? 0 : length;

    if (output == 0 && ! shouldBypass)
    {
        input = 0;
        output = length;
    }

    numFading = juce::jmin (buffer.getNumSamples(), shouldBypass ? output : length - juce::jmin (input, output));

    for (int channel = 0; channel < juce::jmin (buffer.getNumChannels(), dry.getNumChannels()); ++channel)
    {
        auto* samples = buffer.getWritePointer (channel);
        dry.copyFrom (channel, 0, samples, numFading);

        for (int i = 0; i < numFading; ++i)
            samples[i] *= (float) juce::jmin (length, input + i + 1) / (float) length;
    }

    return shouldBypass ? numFading : buffer.getNumSamples();
}

void BypassFade::fadeOutput (juce::AudioBuffer<float>& buffer, bool shouldBypass) noexcept
{
    for (int i = 0; i < numFading; ++i)
    {
        input = juce::jmin (length, input + 1);
        output = juce::jlimit (0, length, output + (shouldBypass ? -1 : 1));

        const auto wetShare = (float) output / (float) length;
        const auto dryShare = 1.0f - wetShare * (float) input / (float) length;

        for (int channel = 0; channel < juce::jmin (buffer.getNumChannels(), dry.getNumChannels()); ++channel)
            buffer.setSample (channel, i, wetShare * buffer.getSample (channel, i) + dryShare * dry.getSample (channel, i));
    }
}
