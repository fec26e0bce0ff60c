#include "dsp/effects/PeakLimiterProcessor.h"

namespace juce::dsp
{

void PeakLimiterProcessor::prepare (double sampleRate)
{
    detector.setTimes (5.0, 25.0);
    detector.prepare (sampleRate);
}

void PeakLimiterProcessor::process (float* left, float* right, int numSamples) noexcept
{
    constexpr auto threshold = 0.316227766016838;
    auto d = detector; // stays in registers

    for (int i = 0; i < numSamples; ++i)
    {
        const auto x = load (left, right, i);
        store (x * (threshold / larger (d.process (x), both (threshold))), left, right, i);
    }

    detector = d;
}

} // namespace juce::dsp
