#include "dsp/filters/GlidingFilter.h"

#include <cmath>

namespace ASPiK
{

namespace
{
    bool areEqual (const BiquadCoefficients& a, const BiquadCoefficients& b) noexcept
    {
        using juce::exactlyEqual;
        return exactlyEqual (a.a0, b.a0) && exactlyEqual (a.a1, b.a1) && exactlyEqual (a.a2, b.a2)
            && exactlyEqual (a.b1, b.b1) && exactlyEqual (a.b2, b.b2)
            && exactlyEqual (a.wet, b.wet) && exactlyEqual (a.dry, b.dry);
    }

    constexpr BiquadCoefficients transparentDesign { 1.0, 0.0, 0.0, 0.0, 0.0, 1.0, 0.0 };
}

GlidingFilter::GlidingFilter()
    : lastDesign (transparentDesign)
{
    response.jumpTo (toResponse (transparentDesign));
}

void GlidingFilter::prepare (double sampleRate) noexcept
{
    response.prepare (sampleRate);
    reset();
}

void GlidingFilter::reset() noexcept
{
    section.reset();
}

bool GlidingFilter::isTransparent (const Response::Values& values) noexcept
{
    constexpr auto inaudible = 1.0e-12;
    return std::abs (values[direct] - 1.0) < inaudible && std::abs (values[band]) < inaudible && std::abs (values[low]) < inaudible;
}

bool GlidingFilter::isTransparent() const noexcept
{
    return ! response.isMoving() && isTransparent (response.getCurrent());
}

GlidingFilter::Response::Values GlidingFilter::toResponse (const BiquadCoefficients& c) noexcept
{
    // The gains at 0 Hz, at half the sample rate and at the resonance say all about a second-order response.
    const auto atZero = 1.0 + c.b1 + c.b2;
    const auto atNyquist = 1.0 - c.b1 + c.b2;

    if (! (atZero > 0.0 && atNyquist > 0.0 && c.b2 < 1.0))
        return { 0.0, 0.0, 1.0, 0.0, 0.0 };

    const auto a0 = c.dry + c.wet * c.a0;
    const auto a1 = c.dry * c.b1 + c.wet * c.a1;
    const auto a2 = c.dry * c.b2 + c.wet * c.a2;

    const auto frequency = std::sqrt (atZero / atNyquist);
    const auto scale = 2.0 / (atNyquist * frequency);
    const auto high = (a0 - a1 + a2) / atNyquist;

    return { std::log (frequency),
             std::log ((1.0 - c.b2) * scale),
             high,
             (a0 - a2) / (1.0 - c.b2) - high,
             (a0 + a1 + a2) / atZero - high };
}

void GlidingFilter::glideTo (const BiquadCoefficients& design) noexcept
{
    if (areEqual (design, lastDesign))
        return;

    lastDesign = design;
    auto target = toResponse (design);

    if (isTransparent (target))
    {
        // Fade to the input where the filter stands.
        target = { response.getTarget()[logFrequency], response.getTarget()[logDamping], 1.0, 0.0, 0.0 };
    }
    else if (isTransparent())
    {
        reset();
        response.jumpTo ({ target[logFrequency], target[logDamping], 1.0, 0.0, 0.0 });
    }

    response.glideTo (target);
}

void GlidingFilter::glideToTransparent() noexcept
{
    glideTo (transparentDesign);
}

void GlidingFilter::process (StereoSample* samples, int numSamples) noexcept
{
    if (isTransparent())
        return;

    int i = 0;

    while (i < numSamples && response.isMoving())
        processGliding (samples[i++]);

    processSteady (samples + i, numSamples - i);
}

void GlidingFilter::process (float* const* channels, int numChannels, int numSamples) noexcept
{
    if (numChannels > 0 && ! isTransparent())
        processAsStereo (channels, numChannels, numSamples, [this] (StereoSample* samples, int num) { process (samples, num); });
}

void GlidingFilter::processGliding (StereoSample& sample) noexcept
{
    const auto& r = response.advance();
    const auto damping = std::exp (r[logDamping]);
    const auto output = section.process (sample, { std::exp (r[logFrequency]), damping });

    for (size_t c = 0; c < sample.size(); ++c)
        sample[c] = r[direct] * sample[c] + r[band] * damping * output.band[c] + r[low] * output.low[c];
}

void GlidingFilter::processSteady (StereoSample* samples, int numSamples) noexcept
{
    // The same section with its sums worked out beforehand, so that each sample waits for fewer steps of the last one.
    const auto& r = response.getCurrent();
    const auto damping = std::exp (r[logDamping]);
    const StateVariableSection::Tuning t (std::exp (r[logFrequency]), damping);
    const auto bandGain = r[band] * damping, lowGain = r[low];

    const auto bandFromBand = 2.0 * t.a1 - 1.0, bandFromX = 2.0 * t.a2;
    const auto lowFromLow = 1.0 - 2.0 * t.a3, lowFromX = 2.0 * t.a3;
    const auto outFromX = r[direct] + bandGain * t.a2 + lowGain * t.a3;
    const auto outFromBand = bandGain * t.a1 + lowGain * t.a2;
    const auto outFromLow = lowGain * (1.0 - t.a3) - bandGain * t.a2;

    auto bandMemory = section.bandMemory, lowMemory = section.lowMemory;

    for (int i = 0; i < numSamples; ++i)
    {
        const auto x = samples[i];
        StereoSample y, newBand, newLow;

        for (size_t c = 0; c < x.size(); ++c)
        {
            y[c] = outFromX * x[c] + outFromBand * bandMemory[c] + outFromLow * lowMemory[c];
            newBand[c] = bandFromX * (x[c] - lowMemory[c]) + bandFromBand * bandMemory[c];
            newLow[c] = lowFromX * x[c] + (lowFromLow * lowMemory[c] + bandFromX * bandMemory[c]);
        }

        samples[i] = y;
        bandMemory = newBand;
        lowMemory = newLow;
    }

    section.bandMemory = bandMemory;
    section.lowMemory = lowMemory;
}

} // namespace ASPiK
