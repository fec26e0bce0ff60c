#include "controls/DrawnLook.h"

void DrawnLook::fillRaised (juce::Graphics& g, const juce::Path& shape, juce::Colour colour, float shadowDepth)
{
    const auto area = shape.getBounds();

    // A few offset copies make a soft enough shadow and cost far less than a blur.
    for (int layer = 4; layer > 0; --layer)
    {
        const auto offset = shadowDepth * (float) layer / 4.0f;
        g.setColour (juce::Colours::black.withAlpha (0.13f));
        g.fillPath (shape, juce::AffineTransform::translation (0.0f, offset));
    }

    juce::ColourGradient light (colour.brighter (0.22f), area.getCentreX(), area.getY(),
                                colour.darker (0.6f), area.getCentreX(), area.getBottom(), false);
    light.addColour (0.3, colour.brighter (0.08f));
    light.addColour (0.65, colour.darker (0.18f));
    g.setGradientFill (light);
    g.fillPath (shape);

    const auto inner = juce::AffineTransform::scale ((area.getWidth() - 1.2f) / area.getWidth(),
                                                     (area.getHeight() - 1.2f) / area.getHeight(),
                                                     area.getCentreX(), area.getCentreY());
    g.setGradientFill ({ juce::Colours::white.withAlpha (0.38f), area.getCentreX(), area.getY(),
                         juce::Colours::white.withAlpha (0.02f), area.getCentreX(), area.getCentreY(), false });
    g.strokePath (shape, juce::PathStrokeType (1.2f), inner);
}

void DrawnLook::fillSunken (juce::Graphics& g, const juce::Path& shape, juce::Colour colour)
{
    const auto area = shape.getBounds();

    g.setColour (juce::Colours::white.withAlpha (0.13f));
    g.fillPath (shape, juce::AffineTransform::translation (0.0f, 1.0f));

    juce::ColourGradient shade (colour.darker (0.8f), area.getCentreX(), area.getY(),
                                colour.brighter (0.06f), area.getCentreX(), area.getBottom(), false);
    shade.addColour (juce::jlimit (0.01, 0.99, 3.0 / juce::jmax (4.0, (double) area.getHeight())), colour);
    g.setGradientFill (shade);
    g.fillPath (shape);
}

void DrawnLook::strokeGlowing (juce::Graphics& g, const juce::Path& line, juce::Colour colour, float thickness)
{
    for (auto [width, alpha] : { std::pair { 4.0f, 0.03f }, { 3.3f, 0.04f }, { 2.6f, 0.06f }, { 2.0f, 0.09f },
                                 { 1.5f, 0.14f }, { 1.0f, 1.0f } })
    {
        g.setColour (colour.withMultipliedAlpha (alpha));
        g.strokePath (line, { thickness * width, juce::PathStrokeType::curved, juce::PathStrokeType::rounded });
    }
}

juce::Path DrawnLook::roundedBox (juce::Rectangle<float> area, float cornerSize)
{
    juce::Path path;
    path.addRoundedRectangle (area, cornerSize);
    return path;
}

juce::Path DrawnLook::ellipse (juce::Rectangle<float> area)
{
    juce::Path path;
    path.addEllipse (area);
    return path;
}
