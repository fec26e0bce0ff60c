#include "dsp/effects/Saturation.h"

#include <juce_dsp/juce_dsp.h>

namespace juce::dsp
{

void Saturation::process (float* left, float* right, int numSamples) noexcept
{
    const auto push = input.advanceAsGain (numSamples), takeBack = output.advanceAsGain (numSamples);

    constexpr auto loudest = 5.0f; // up to which the approximation is good

    for (auto* channel : { left, right })
        for (int i = 0; i < numSamples; ++i)
            channel[i] = takeBack.at (i) * FastMathApproximations::tanh (jlimit (-loudest, loudest, channel[i] * push.at (i)));
}

} // namespace juce::dsp
