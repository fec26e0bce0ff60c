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

} // namespace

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
    for (auto& section : sections)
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

void GlidingFilter::process (float* const* channels, int numChannels, int numSamples) noexcept
{
    if (isTransparent())
        return;

    if (numChannels >= 2)
        processChannels<2> (channels, numSamples);
    else if (numChannels == 1)
        processChannels<1> (channels, numSamples);
}

template <int numChannels>
void GlidingFilter::processChannels (float* const* channels, int numSamples) noexcept
{
    auto state = sections; // in registers while the loops run

    const auto processSamples = [&] (int start, int end, const Response::Values& r)
    {
        const auto damping = std::exp (r[logDamping]);
        const auto bandGain = r[band] * damping;
        const StateVariableSection::Tuning tuning (std::exp (r[logFrequency]), damping);

        for (int i = start; i < end; ++i)
            for (size_t channel = 0; channel < (size_t) numChannels; ++channel)
            {
                auto& sample = channels[channel][i];
                const auto x = (double) sample;
                const auto output = state[channel].process (x, tuning);
                sample = (float) (r[direct] * x + bandGain * output.band + r[low] * output.low);
            }
    };

    int i = 0;

    for (; i < numSamples && response.isMoving(); ++i)
        processSamples (i, i + 1, response.advance());

    processSamples (i, numSamples, response.getCurrent());

    sections = state;
}

} // namespace ASPiK
