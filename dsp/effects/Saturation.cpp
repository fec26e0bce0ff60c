#include "dsp/effects/Saturation.h"

#include <juce_dsp/juce_dsp.h>

namespace juce::dsp
{

void Saturation::process (float* left, float* right, int numSamples) noexcept
{
    const auto push = input.advanceAsGain (numSamples), takeBack = output.advanceAsGain (numSamples);

    for (auto* channel : { left, right })
        for (int i = 0; i < numSamples; ++i)
            channel[i] = takeBack.at (i) * FastMathApproximations::tanh (jlimit (-5.0f, 5.0f, channel[i] * push.at (i))); // the approximation is good up to 5
}

} // namespace juce::dsp
