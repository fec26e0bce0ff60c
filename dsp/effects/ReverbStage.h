#pragma once

#include "model/EffectParameters.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace juce::dsp
{

class ReverbStage
{
public:
    void prepare (double sampleRate)    { reverb.setSampleRate (sampleRate); }
    void reset() noexcept               { reverb.reset(); }

    void setParameters (const ReverbParameters& p, bool) noexcept
    {
        reverb.setParameters ({ jlimit (0.0f, 1.0f, p.size * 0.01f), jlimit (0.0f, 1.0f, p.damping * 0.01f), 0.3333333f, 0.0f, 0.75f, 0.0f });
    }

    void process (float* left, float* right, int numSamples) noexcept    { reverb.processStereo (left, right, numSamples); }

private:
    juce::Reverb reverb;
};

} // namespace juce::dsp
