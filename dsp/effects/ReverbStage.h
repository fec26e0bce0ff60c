#pragma once

#include "model/instrument/EffectParameters.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace juce::dsp
{

/** The framework's reverb, without the sound before it. */
class ReverbStage
{
public:
    void prepare (double newSampleRate)
    {
        sampleRate = newSampleRate;
        reverb.setSampleRate (sampleRate);
    }

    void reset (int fadeInSamples) noexcept
    {
        inputLevel.reset (fadeInSamples);
        inputLevel.setCurrentAndTargetValue (fadeInSamples > 0 ? 0.0f : 1.0f);
        inputLevel.setTargetValue (1.0f);
    }

    void setParameters (const ReverbParameters& p, bool atOnce) noexcept
    {
        reverb.setParameters ({ jlimit (0.0f, 1.0f, p.size * 0.01f), jlimit (0.0f, 1.0f, p.damping * 0.01f), 0.3333333f,
                                0.0f, 0.75f, 0.0f });

        if (atOnce)
            forget();
    }

    /** Ends the glides, too. */
    void forget() noexcept    { reverb.setSampleRate (sampleRate); }

    void process (float* left, float* right, int numSamples) noexcept
    {
        for (int i = 0; i < numSamples && inputLevel.isSmoothing(); ++i)
        {
            const auto level = inputLevel.getNextValue();
            left[i] *= level;
            right[i] *= level;
        }

        reverb.processStereo (left, right, numSamples);
    }

private:
    double sampleRate = 44100.0;
    juce::Reverb reverb;
    SmoothedValue<float> inputLevel;
};

} // namespace juce::dsp
