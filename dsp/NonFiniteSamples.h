#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

#include <algorithm>
#include <cmath>

/** One bad sample would stay in the filters for good. Returns whether there was any. */
inline bool silenceNonFinite (juce::AudioBuffer<float>& buffer) noexcept
{
    auto hadAny = false;

    for (int channel = 0; channel < buffer.getNumChannels(); ++channel)
    {
        auto* const samples = buffer.getWritePointer (channel);
        const auto end = samples + buffer.getNumSamples();
        int numBad = 0;

        for (auto* sample = samples; sample != end; ++sample)
            numBad += std::isfinite (*sample) ? 0 : 1;

        if (numBad > 0)
        {
            std::replace_if (samples, end, [] (float sample) { return ! std::isfinite (sample); }, 0.0f);
            hadAny = true;
        }
    }

    return hadAny;
}
