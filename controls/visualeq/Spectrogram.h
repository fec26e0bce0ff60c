#pragma once

namespace Vantrel::GUI
{

/** The last few seconds of a spectrum, newest on top, loud in warm colours. */
class Spectrogram
{
public:
    static constexpr int numPoints = 512;
    using Levels = std::array<float, numPoints>; // dB, from left to right

    /** False when this is still the spectrum of the call before. */
    bool add (const Levels&);
    void clear();
    void draw (juce::Graphics&, juce::Rectangle<float> area, float opacity) const;

private:
    static constexpr int numRows = 128;

    Levels newest {};
    juce::Image history { juce::Image::RGB, numPoints, numRows, true, juce::SoftwareImageType() };
};

} // namespace Vantrel::GUI
