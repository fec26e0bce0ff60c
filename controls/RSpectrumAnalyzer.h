#pragma once

/** Draws a line of levels that its owner writes; a flat one while nothing will come. */
class RSpectrumAnalyzer : public juce::Component
{
public:
    explicit RSpectrumAnalyzer (bool isIdle = false);

    void paint (juce::Graphics&) override;

    std::array<float, 512> scopeData {}; // 0 at the bottom, 1 at the top; repaint after a change
    bool idle;
    juce::Colour backgroundColour, lineColour;

private:
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RSpectrumAnalyzer)
};
