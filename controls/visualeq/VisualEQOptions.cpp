#include "controls/visualeq/VisualEQOptions.h"

#include "model/visualeq/VisualEQIDs.h"

namespace Vantrel::GUI
{

void VisualEQOptions::takeFrom (const juce::ValueTree& stored)
{
    const auto take = [&stored] (const juce::Identifier& property, auto& option)
    {
        if (stored.hasProperty (property))
            option = stored[property];
    };

    const auto takeNumber = [&stored] (const juce::Identifier& property, float& option, float highest)
    {
        if (const float value = stored.getProperty (property, option); std::isfinite (value))
            option = juce::jlimit (0.0f, highest, value);
    };

    const auto takeColour = [&stored] (const juce::Identifier& property, juce::Colour& colour)
    {
        if (const auto text = stored[property].toString(); text.isNotEmpty())
            colour = juce::Colour::fromString (text);
    };

    take (VisualEQIDs::displayMode, displayMode);
    displayMode = juce::jlimit (0, 2, displayMode);

    take (VisualEQIDs::showSpectrum, showSpectrum);
    take (VisualEQIDs::showPreEQ, showPreEQ);
    take (VisualEQIDs::showPostEQ, showPostEQ);
    takeNumber (VisualEQIDs::spectrumOpacity, spectrumOpacity, 1.0f);
    take (VisualEQIDs::showSpectrogram, showSpectrogram);
    takeNumber (VisualEQIDs::spectrogramOpacity, spectrogramOpacity, 1.0f);
    take (VisualEQIDs::enableGlow, enableGlow);
    takeNumber (VisualEQIDs::glowIntensity, glowIntensity, 1.0f);
    take (VisualEQIDs::enableGradient, enableGradient);
    takeNumber (VisualEQIDs::gradientOpacity, gradientOpacity, 1.0f);
    take (VisualEQIDs::enableAnimations, enableAnimations);
    takeNumber (VisualEQIDs::animationSpeed, animationSpeed, 100.0f);

    takeColour (VisualEQIDs::backgroundColor, backgroundColor);
    takeColour (VisualEQIDs::gridColor, gridColor);
    takeColour (VisualEQIDs::curveColor, curveColor);
    takeColour (VisualEQIDs::glowColor, glowColor);
    takeColour (VisualEQIDs::spectrumColor, spectrumColor);
    takeColour (VisualEQIDs::nodeColor, nodeColor);
    takeColour (VisualEQIDs::nodeActiveColor, nodeActiveColor);
}

} // namespace Vantrel::GUI
