/*
 * Builds sine, saw and triangle cycles once, from their harmonics through an inverse FFT, and
 * picks a table by pitch. Tables lie one stride apart in a single vector, three to the octave, and
 * the constructor and getOffset must agree on that layout.
 */
#include "engine/synth/Wavetables.h"

#include <juce_dsp/juce_dsp.h>

namespace
{
    constexpr int tablesPerOctave = 3, numTables = 10 * tablesPerOctave + 1; // the last one is for 1/2048 cycles a sample and less
    constexpr int stride = Wavetables::size + 1;

    /** The sine series with these amplitudes; getAmplitude is asked for harmonics 1 to numHarmonics. */
    template <typename Amplitude>
    void fill (float* table, const juce::dsp::FFT& transform, int numHarmonics, Amplitude&& getAmplitude)
    {
        std::vector<float> bins (2 * Wavetables::size);

        // Bins are pairs of real and imaginary parts. The inverse transform divides by the size,
        // so minus half the size in the imaginary part yields a sine of amplitude 1.
        for (int harmonic = 1; harmonic <= numHarmonics; ++harmonic)
            bins[(size_t) (2 * harmonic + 1)] = -0.5f * (float) Wavetables::size * (float) getAmplitude (harmonic);

        transform.performRealOnlyInverseTransform (bins.data());
        std::copy_n (bins.begin(), Wavetables::size, table);
        table[Wavetables::size] = table[0];
    }
}

const Wavetables& Wavetables::get()
{
    static const Wavetables tables;
    return tables;
}

Wavetables::Wavetables() : sine (stride), saws (numTables * stride), triangles (numTables * stride)
{
    constexpr auto pi = juce::MathConstants<double>::pi;
    const juce::dsp::FFT transform (sizeLog2); // takes longer to make than to use
    fill (sine.data(), transform, 1, [] (int) { return 1.0; });

    for (int table = 0; table < numTables; ++table)
    {
        const auto highestTone = 0.5 * std::exp2 (-(double) table / tablesPerOctave);
        // Table 0 gets 1 harmonic, table 3 gets 2, table 30 gets 1024.
        const auto numHarmonics = (int) (0.5 / highestTone + 1.0e-9);

        fill (saws.data() + table * stride, transform, numHarmonics, [] (int n) { return (n % 2 == 0 ? -2.0 : 2.0) / (pi * n); });
        fill (triangles.data() + table * stride, transform, numHarmonics, [] (int n)
        {
            return n % 2 == 0 ? 0.0 : (n % 4 == 1 ? 8.0 : -8.0) / (pi * pi * n * n);
        });
    }
}

size_t Wavetables::getOffset (float cyclesPerSample) noexcept
{
    // Rounding down picks a table made for an equal or higher tone: 0.01 gives 16.9, so table 16
    // with 40 harmonics, the highest at 0.4 cycles a sample.
    const auto octavesBelow = -1.0f - std::log2 (juce::jlimit (1.0e-6f, 0.5f, cyclesPerSample));
    return (size_t) juce::jmin (numTables - 1, (int) (octavesBelow * tablesPerOctave)) * (size_t) stride;
}
