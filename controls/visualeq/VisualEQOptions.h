#pragma once

namespace Vantrel::GUI
{

/** What the Visual EQ view shows and how. */
struct VisualEQOptions
{
    int displayMode = 0; // 0 curve and nodes, 1 graphic bars, 2 both

    bool showSpectrum = true;
    bool showPreEQ = false;
    bool showPostEQ = true;
    float spectrumOpacity = 0.5f;
    bool showSpectrogram = false;
    float spectrogramOpacity = 0.3f;

    bool enableGlow = true;
    float glowIntensity = 0.6f;
    bool enableGradient = true;
    float gradientOpacity = 0.3f;
    bool enableAnimations = true; // the glow pulses
    float animationSpeed = 1.0f;

    juce::Colour backgroundColor { 0xff1a1a2e },
                 gridColor { 0xff2a2a4e },
                 curveColor { 0xff00d4ff },
                 glowColor { 0x8000d4ff },
                 spectrumColor { 0xff4ecdc4 },
                 spectrumFillColor { 0x404ecdc4 },
                 nodeColor { 0xffffffff },
                 nodeActiveColor { 0xff00d4ff },
                 textColor { 0xffaaaaaa },
                 gradientTopColor { 0x6000d4ff },
                 gradientBottomColor { 0x0000d4ff };

    float minFrequency = 20.0f, maxFrequency = 20000.0f; // Hz
    float minDb = -24.0f, maxDb = 24.0f;

    bool showGrid = true;
    bool showFrequencyLabels = true;
    bool showGainLabels = true;

    /** Takes what a control or a preset stores of them; the others stay. */
    void takeFrom (const juce::ValueTree& stored);

    bool operator== (const VisualEQOptions&) const = default;
};

} // namespace Vantrel::GUI
