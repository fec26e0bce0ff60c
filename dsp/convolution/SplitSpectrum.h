#pragma once

#include <juce_dsp/juce_dsp.h>

namespace juce::dsp
{

/** Spectra as a row of real parts and a row of imaginary parts, `size` numbers each, for 2 * size samples.
    The first imaginary part holds the real value at half the sample rate. */
struct SplitSpectrum
{
    float* real;
    float* imaginary;
};

/** Turns sound into split spectra and back. `work` has room for 4 * size numbers. */
class SplitTransform
{
public:
    explicit SplitTransform (int newSize)
        : size (newSize), fft (roundToInt (std::log2 (2 * newSize)))
    {
    }

    /** work starts with 2 * size samples. */
    void forward (float* work, SplitSpectrum result) const noexcept
    {
        fft.performRealOnlyForwardTransform (work, true);

        for (int i = 0; i < size; ++i)
        {
            result.real[i] = work[2 * i];
            result.imaginary[i] = work[2 * i + 1];
        }

        result.imaginary[0] = work[2 * size];
    }

    /** Leaves 2 * size samples at the start of work. */
    void inverse (SplitSpectrum source, float* work) const noexcept
    {
        for (int i = 1; i < size; ++i)
        {
            work[2 * i] = work[2 * (2 * size - i)] = source.real[i];
            work[2 * i + 1] = source.imaginary[i];
            work[2 * (2 * size - i) + 1] = -source.imaginary[i];
        }

        work[0] = source.real[0];
        work[2 * size] = source.imaginary[0];
        work[1] = work[2 * size + 1] = 0.0f;
        fft.performRealOnlyInverseTransform (work);
    }

private:
    int size;
    FFT fft;
};

} // namespace juce::dsp
