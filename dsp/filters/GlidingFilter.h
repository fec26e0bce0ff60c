#pragma once

#include "dsp/filters/Biquad.h"
#include "dsp/filters/Glide.h"
#include "dsp/filters/StateVariableSection.h"

namespace ASPiK
{

/** Gives two channels the response of a designed biquad and moves from one design to the next
    within 20 ms, without a click and with its memory kept. Starts transparent. */
class GlidingFilter
{
public:
    GlidingFilter();

    void prepare (double sampleRate) noexcept;
    void reset() noexcept;

    /** Cheap when the design is the same. An unstable one makes the filter transparent. */
    void glideTo (const BiquadCoefficients& design) noexcept;
    void glideToTransparent() noexcept;
    void finishGlide() noexcept    { response.finish(); }

    /** True when process would change nothing. */
    bool isTransparent() const noexcept;

    void process (StereoSample* samples, int numSamples) noexcept;

    /** The first two channels. */
    void process (float* const* channels, int numChannels, int numSamples) noexcept;

private:
    enum { logFrequency, logDamping, direct, band, low, numValues }; // the last three are gains
    using Response = Glide<numValues>;

    static bool isTransparent (const Response::Values&) noexcept;
    static Response::Values toResponse (const BiquadCoefficients&) noexcept;

    void processGliding (StereoSample& sample) noexcept;
    void processSteady (StereoSample* samples, int numSamples) noexcept;

    Response response;
    BiquadCoefficients lastDesign;
    StateVariableSection section;
};

} // namespace ASPiK
