#pragma once

#include "dsp/filters/StereoSample.h"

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
        StereoSample band, low;
    };

    Output process (const StereoSample& x, const Tuning& t) noexcept
    {
        Output output;

        for (size_t c = 0; c < x.size(); ++c)
        {
            const auto difference = x[c] - lowMemory[c];
            output.band[c] = t.a1 * bandMemory[c] + t.a2 * difference;
            output.low[c] = lowMemory[c] + t.a2 * bandMemory[c] + t.a3 * difference;
            bandMemory[c] = 2.0 * output.band[c] - bandMemory[c];
            lowMemory[c] = 2.0 * output.low[c] - lowMemory[c];
        }

        return output;
    }

    void reset() noexcept    { bandMemory = lowMemory = {}; }

    StereoSample bandMemory {}, lowMemory {};
};

} // namespace ASPiK
