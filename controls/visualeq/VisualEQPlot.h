#pragma once

#include "controls/visualeq/VisualEQOptions.h"

namespace Vantrel::GUI
{

/** Where frequencies and levels lie in the view. */
struct VisualEQPlot
{
    VisualEQPlot() = default;

    VisualEQPlot (juce::Rectangle<float> plotArea, const VisualEQOptions& options)
        : area (plotArea),
          lowest (std::log10 (options.minFrequency)), highest (std::log10 (options.maxFrequency)),
          minDb (options.minDb), maxDb (options.maxDb)
    {
    }

    float frequencyToX (float frequency) const noexcept
    {
        const auto position = std::log10 (juce::jmax (1.0e-3f, frequency));
        return area.getX() + (juce::jlimit (lowest, highest, position) - lowest) / (highest - lowest) * area.getWidth();
    }

    float xToFrequency (float x) const noexcept
    {
        return std::pow (10.0f, lowest + (x - area.getX()) / area.getWidth() * (highest - lowest));
    }

    float dbToY (float db) const noexcept    { return area.getBottom() - (db - minDb) / (maxDb - minDb) * area.getHeight(); }
    float yToDb (float y) const noexcept     { return minDb + (area.getBottom() - y) / area.getHeight() * (maxDb - minDb); }

    /** Spectra have a scale of their own: single frequencies of music lie far below the gains of an EQ. */
    float spectrumToY (float level) const noexcept
    {
        return area.getBottom() - (level - lowestSpectrum) / (highestSpectrum - lowestSpectrum) * area.getHeight();
    }

    static constexpr float lowestSpectrum = -90.0f, highestSpectrum = 6.0f; // dB

    juce::Rectangle<float> area;
    float lowest = 1.30103f, highest = 4.30103f; // decimal logarithms of Hz
    float minDb = -24.0f, maxDb = 24.0f;
};

inline constexpr std::array visualEQGridFrequencies { 50.0f, 100.0f, 200.0f, 500.0f, 1000.0f, 2000.0f, 5000.0f, 10000.0f, 20000.0f };

} // namespace Vantrel::GUI
