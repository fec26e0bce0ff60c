#pragma once

#include <juce_dsp/juce_dsp.h>

namespace juce::dsp
{

/** The spectrum of 2 * size samples: a row of real and a row of imaginary parts, `size` numbers each.
    The first imaginary part holds the real value at half the sample rate. */
struct SplitSpectrum
{
    float* real;
    float* imaginary;
};

/** Turns two channels into spectra and back. Both go through one complex transform: it takes half the time of two real
    ones, and those may allocate memory. */
class StereoTransform
{
public:
    explicit StereoTransform (int newSize)
        : size (newSize),
          fft (roundToInt (std::log2 (2 * size))),
          sound ((size_t) (2 * size)),
          spectrum ((size_t) (2 * size))
    {
    }

    /** What forward reads and inverse leaves: 2 * size moments, left as real, right as imaginary part. */
    std::vector<dsp::Complex<float>>& getSound() noexcept    { return sound; }

    void forward (SplitSpectrum left, SplitSpectrum right) noexcept
    {
        fft.perform (sound.data(), spectrum.data(), false);

        left.real[0] = spectrum[0].real();
        right.real[0] = spectrum[0].imag();
        left.imaginary[0] = spectrum[(size_t) size].real();
        right.imaginary[0] = spectrum[(size_t) size].imag();

        for (int i = 1; i < size; ++i)
        {
            const auto a = spectrum[(size_t) i], b = spectrum[(size_t) (2 * size - i)];
            left.real[i] = 0.5f * (a.real() + b.real());
            left.imaginary[i] = 0.5f * (a.imag() - b.imag());
            right.real[i] = 0.5f * (a.imag() + b.imag());
            right.imaginary[i] = 0.5f * (b.real() - a.real());
        }
    }

    void inverse (SplitSpectrum left, SplitSpectrum right) noexcept
    {
        spectrum[0] = { left.real[0], right.real[0] };
        spectrum[(size_t) size] = { left.imaginary[0], right.imaginary[0] };

        for (int i = 1; i < size; ++i)
        {
            spectrum[(size_t) i] = { left.real[i] - right.imaginary[i], left.imaginary[i] + right.real[i] };
            spectrum[(size_t) (2 * size - i)] = { left.real[i] + right.imaginary[i], right.real[i] - left.imaginary[i] };
        }

        fft.perform (spectrum.data(), sound.data(), true);
    }

private:
    int size;
    FFT fft;
    std::vector<dsp::Complex<float>> sound, spectrum;
};

} // namespace juce::dsp
