#pragma once

/** What the pictures that users give to a control go through before it shows them. */
namespace Artwork
{
    /** The smallest rectangle that holds every pixel one can see; the whole picture when there is none.
        A film strip's frames count together: the result then lies within one frame.
    */
    juce::Rectangle<int> getOpaqueBounds (const juce::Image&);
    juce::Rectangle<int> getOpaqueFrameBounds (const juce::Image& filmStrip, int frameHeight);

    /** Crops both pictures by one box, so that what was drawn in register stays so. */
    void trimSharedTransparentPadding (juce::Image& first, juce::Image& second);

    /** Leaves the caller's own copy of the picture alone. */
    void applyOpacity (juce::Image&, float opacity);
}
