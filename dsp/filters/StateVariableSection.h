#pragma once

namespace ASPiK
{

/** A second-order section whose memory stays valid whatever happens to its tuning, so that it may move while it sounds.
    Outputs a band-pass and a low-pass; the high-pass is x - damping * band - low. */
struct StateVariableSection
{
    /** frequency is tan (pi * f / sampleRate), damping 1 / Q. */
    struct Tuning
    {
        Tuning (double frequency, double damping) noexcept
            : a1 (1.0 / (1.0 + frequency * (frequency + damping))),
              a2 (frequency * a1),
              a3 (frequency * a2)
        {
        }

        double a1, a2, a3;
    };

    struct Output
    {
        double band, low;
    };

    Output process (double x, const Tuning& t) noexcept
    {
        const auto difference = x - lowMemory;
        const auto band = t.a1 * bandMemory + t.a2 * difference;
        const auto low = lowMemory + t.a2 * bandMemory + t.a3 * difference;
        bandMemory = 2.0 * band - bandMemory;
        lowMemory = 2.0 * low - lowMemory;
        return { band, low };
    }

    void reset() noexcept    { bandMemory = lowMemory = 0.0; }

    double bandMemory = 0.0, lowMemory = 0.0;
};

} // namespace ASPiK
