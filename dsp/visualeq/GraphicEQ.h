#pragma once

#include "dsp/filters/Biquad.h"

#include <juce_data_structures/juce_data_structures.h>

#include <vector>

namespace Vantrel::DSP
{

/** One slider of the graphic EQ and the filter designed for it. */
struct GraphicEQBand
{
    float frequency = 1000.0f; // Hz
    float gain = 0.0f;         // dB
    float q = 1.414f;
    double sampleRate = 44100.0;

    /** Call after any change of the settings or the rate. */
    void updateFilter();
    const ASPiK::BiquadCoefficients& getFilterDesign() const noexcept    { return design; }

private:
    ASPiK::BiquadCoefficients design;
};

/** The fixed bands of the Visual EQ. Not thread-safe: for the one in a VisualEQProcessor hold its lock. */
class GraphicEQ
{
public:
    std::vector<GraphicEQBand> bands;
    double sampleRate = 44100.0;
    int blockSize = 512;

    /** These leave every band at 0 dB and designed for the section's sample rate. */
    void initializeTenBand();
    void initializeFifteenBand();
    void initializeThirtyOneBand();

    /** 0 ten bands, 1 fifteen, 2 thirty-one; anything else leaves no bands. */
    void initializeLayout (int preset);
};

/** What a "GraphicEQ" node says, as written there. */
struct GraphicEQParameters
{
    int preset = 0;
    std::vector<float> gains; // dB, lowest band first

    static GraphicEQParameters fromValueTree (const juce::ValueTree& node);
};

} // namespace Vantrel::DSP
