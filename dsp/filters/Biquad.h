#pragma once

#include "dsp/filters/IAudioSignalProcessor.h"

#include <array>

namespace ASPiK
{

/** y(n) = a0 x(n) + a1 x(n-1) + a2 x(n-2) - b1 y(n-1) - b2 y(n-2).
    A design may ask for dry * x + wet * y as its output; the section itself ignores these two. */
struct BiquadCoefficients
{
    double a0 = 0.0, a1 = 0.0, a2 = 0.0, b1 = 0.0, b2 = 0.0, wet = 0.0, dry = 0.0;
};

enum class BiquadForm : juce::uint32
{
    direct,
    canonical,
    transposedDirect,
    transposedCanonical
};

/** One second-order section. */
class Biquad final : public IAudioSignalProcessor
{
public:
    bool reset (double) override
    {
        state.fill (0.0);
        return true;
    }

    void setCoefficients (const BiquadCoefficients& newCoefficients) noexcept    { coefficients = newCoefficients; }

    void setForm (BiquadForm newForm) noexcept    { form = newForm; }

    double processAudioSample (double xn) override
    {
        const auto& c = coefficients;
        auto& [s1, s2, s3, s4] = state;

        switch (form)
        {
            case BiquadForm::transposedCanonical:
            {
                const auto yn = flush (c.a0 * xn + s1);
                s1 = c.a1 * xn - c.b1 * yn + s2;
                s2 = c.a2 * xn - c.b2 * yn;
                return yn;
            }

            case BiquadForm::direct:
            {
                const auto yn = flush (c.a0 * xn + c.a1 * s1 + c.a2 * s2 - c.b1 * s3 - c.b2 * s4);
                s2 = s1;
                s1 = xn;
                s4 = s3;
                s3 = yn;
                return yn;
            }

            case BiquadForm::canonical:
            {
                const auto wn = xn - c.b1 * s1 - c.b2 * s2;
                const auto yn = flush (c.a0 * wn + c.a1 * s1 + c.a2 * s2);
                s2 = s1;
                s1 = wn;
                return yn;
            }

            case BiquadForm::transposedDirect:
            {
                const auto wn = xn + s3;
                const auto yn = flush (c.a0 * wn + s1);
                s3 = s4 - c.b1 * wn;
                s4 = -c.b2 * wn;
                s1 = s2 + c.a1 * wn;
                s2 = c.a2 * wn;
                return yn;
            }
        }

        return xn;
    }

private:
    /** Stops a decaying tail before it turns into slow denormal numbers. */
    static double flush (double value) noexcept
    {
        constexpr double smallest = 1.17549435e-38;
        return value > -smallest && value < smallest ? 0.0 : value;
    }

    BiquadCoefficients coefficients;
    std::array<double, 4> state {};
    BiquadForm form = BiquadForm::direct;
};

} // namespace ASPiK
