#include "controls/visualeq/VisualEQOptions.h"

#include "model/VisualEQIDs.h"

namespace Vantrel::GUI
{

void VisualEQOptions::takeFrom (const juce::ValueTree& stored)
{
    const auto take = [&stored] (const juce::Identifier& property, auto& option)
    {
        if (stored.hasProperty (property))
            option = stored[property];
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
    take (VisualEQIDs::spectrumOpacity, spectrumOpacity);
    take (VisualEQIDs::showSpectrogram, showSpectrogram);
    take (VisualEQIDs::spectrogramOpacity, spectrogramOpacity);
    take (VisualEQIDs::enableGlow, enableGlow);
    take (VisualEQIDs::glowIntensity, glowIntensity);
    take (VisualEQIDs::enableGradient, enableGradient);
    take (VisualEQIDs::gradientOpacity, gradientOpacity);
    take (VisualEQIDs::enableAnimations, enableAnimations);
    take (VisualEQIDs::animationSpeed, animationSpeed);

    takeColour (VisualEQIDs::backgroundColor, backgroundColor);
    takeColour (VisualEQIDs::gridColor, gridColor);
    takeColour (VisualEQIDs::curveColor, curveColor);
    takeColour (VisualEQIDs::glowColor, glowColor);
    takeColour (VisualEQIDs::spectrumColor, spectrumColor);
    takeColour (VisualEQIDs::nodeColor, nodeColor);
    takeColour (VisualEQIDs::nodeActiveColor, nodeActiveColor);
}

} // namespace Vantrel::GUI
