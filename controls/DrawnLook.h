#pragma once

/** One material and one light, from above, for all controls that draw themselves for want of artwork. */
namespace DrawnLook
{
    const juce::Colour accent { 0xff3cd6f0 }, // what is set, lit or sounding
                       body   { 0xff3d424b }, // what one touches
                       groove { 0xff0e1013 }; // what is cut into the panel

    /** Stands out of the panel: shadow below, bright upper edge. */
    void fillRaised (juce::Graphics&, const juce::Path& shape, juce::Colour, float shadowDepth);

    /** Lies in the panel: dark upper edge, light caught by the lower one. */
    void fillSunken (juce::Graphics&, const juce::Path& shape, juce::Colour);

    /** A lamp's or line's light on what surrounds it. */
    void strokeGlowing (juce::Graphics&, const juce::Path& line, juce::Colour, float thickness);

    juce::Path roundedBox (juce::Rectangle<float>, float cornerSize);
    juce::Path ellipse (juce::Rectangle<float>);
}
