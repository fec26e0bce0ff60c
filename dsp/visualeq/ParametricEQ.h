#pragma once

#include "dsp/filters/Biquad.h"

#include <juce_data_structures/juce_data_structures.h>

#include <vector>

namespace Vantrel::DSP
{

/** Sections hold at most this many bands; further ones of a state are left out. */
constexpr int maxEQBands = 64;

/** The kinds of a parametric band, as stored in its type. */
enum EQBandType
{
    bell,
    lowShelf,
    highShelf,
    lowPass,
    highPass,
    notch,
    bandPass,
    tilt
};

struct EQBandParameters
{
    bool enabled = true;
    int type = bell;
    float frequency = 1000.0f; // Hz
    float gain = 0.0f;         // dB
    float q = 1.0f;

    bool operator== (const EQBandParameters& other) const noexcept;
    bool operator!= (const EQBandParameters& other) const noexcept    { return ! (*this == other); }
};

/** One parametric band: its settings and the filter designed from them. The sound runs through filters of the
    VisualEQProcessor, which glide to this design at the next block. */
struct EQBand : EQBandParameters
{
    double sampleRate = 44100.0;

    /** Call after any change of the settings or the rate. */
    void updateFilter();
    const ASPiK::BiquadCoefficients& getFilterDesign() const noexcept    { return design; }

    /** The response that the display draws: the filter's own, since users trust the curve. */
    void calculateCoefficients (double& b0, double& b1, double& b2, double& a0, double& a1, double& a2) const;

private:
    ASPiK::BiquadCoefficients design;
};

/** The freely placed bands of the Visual EQ, in series. Not thread-safe: for the one in a VisualEQProcessor hold its lock. */
class ParametricEQ
{
public:
    std::vector<EQBand> bands;
    double sampleRate = 44100.0;
    int blockSize = 512;

    /** Returns the new band's index. */
    int addBand (const EQBandParameters& parameters);

    /** The defaults for an index without a band. */
    EQBandParameters getBandParameters (int index) const;

    /** The level in dB of all enabled bands together at each frequency in Hz. */
    void getFrequencyResponse (float* magnitudesDb, const float* frequencies, int count) const;
};

/** What a "ParametricEQ" node says, as written there. */
struct ParametricEQParameters
{
    std::vector<EQBandParameters> bands;

    static ParametricEQParameters fromValueTree (const juce::ValueTree& node);
};

} // namespace Vantrel::DSP
