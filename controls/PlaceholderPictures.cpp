#include "controls/PlaceholderPictures.h"

juce::Image PlaceholderPictures::createButtonFace (juce::Colour colour, const juce::String& text)
{
    juce::Image image (juce::Image::ARGB, 256, 256, true);
    juce::Graphics g (image);

    const auto face = image.getBounds().toFloat().reduced (18.0f);
    g.setGradientFill ({ colour.brighter (0.25f), face.getTopLeft(), colour.darker (0.4f), face.getBottomRight(), false });
    g.fillRoundedRectangle (face, 34.0f);
    g.setColour (juce::Colours::white.withAlpha (0.42f));
    // Moving the outline in by 2 and taking 2 off the radius of 34 keeps its corners concentric
    // with those of the face.
    g.drawRoundedRectangle (face.reduced (2.0f), 32.0f, 5.0f);
    g.setColour (juce::Colours::white.withAlpha (0.9f));
    g.setFont (juce::FontOptions (42.0f, juce::Font::bold));
    g.drawText (text, image.getBounds(), juce::Justification::centred, false);
    return image;
}

juce::Image PlaceholderPictures::createCheckbox (juce::Colour accent, bool ticked)
{
    juce::Image image (juce::Image::ARGB, 256, 256, true);
    juce::Graphics g (image);

    const auto box = image.getBounds().toFloat().reduced (34.0f);
    g.setColour (juce::Colour (0xff111820));
    g.fillRoundedRectangle (box, 22.0f);
    g.setColour (accent.withAlpha (0.85f));
    g.drawRoundedRectangle (box, 22.0f, 8.0f);

    if (ticked)
    {
        g.setColour (accent);
        // The box begins at 34 and this fill at 48, while the outline reaches in to 38, so a dark
        // ring 10 wide stays between them.
        g.fillRoundedRectangle (box.reduced (14.0f), 16.0f);

        juce::Path tick;
        tick.startNewSubPath (88.0f, 132.0f);
        tick.lineTo (120.0f, 168.0f);
        tick.lineTo (174.0f, 88.0f);
        g.setColour (juce::Colours::white);
        g.strokePath (tick, { 14.0f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded });
    }

    return image;
}

juce::Image PlaceholderPictures::createMeter (juce::Colour colour)
{
    juce::Image image (juce::Image::ARGB, 39, 149, true);
    juce::Graphics g (image);

    const auto area = image.getBounds().toFloat();
    g.setGradientFill ({ colour.brighter (0.25f), 0.0f, 0.0f, colour.darker (0.35f), 0.0f, area.getBottom(), false });
    g.fillRoundedRectangle (area, 4.0f);
    g.setColour (juce::Colours::black.withAlpha (0.35f));
    // Half a pixel inwards puts the whole width of the line inside the image, where its outer half
    // would otherwise be cut off.
    g.drawRoundedRectangle (area.reduced (0.5f), 4.0f, 1.0f);
    return image;
}

juce::Image PlaceholderPictures::createVUMeterStrip (int frameHeight)
{
    // The height is part of the key because strips of different frame heights are different
    // pictures.
    const auto cacheKey = ("VU meter strip " + juce::String (frameHeight)).hashCode64();

    if (const auto drawn = juce::ImageCache::getFromHashCode (cacheKey); drawn.isValid())
        return drawn;

    constexpr int numFrames = 32;
    juce::Image strip (juce::Image::ARGB, 216, numFrames * frameHeight, true);
    juce::Graphics g (strip);

    for (int i = 0; i < numFrames; ++i)
    {
        // Dividing by 31 rather than 32 lets the last frame reach exactly 1, a full bar.
        const auto level = (float) i / (float) (numFrames - 1);
        const auto top = (float) (i * frameHeight), height = (float) frameHeight;
        const juce::Rectangle<float> track { 2.0f, top + 2.0f, 212.0f, height - 4.0f };

        const juce::Graphics::ScopedSaveState state (g);
        g.reduceClipRegion (0, i * frameHeight, strip.getWidth(), frameHeight); // else each shape takes as long as the strip is high

        g.setColour (juce::Colour (0xff202833));
        g.fillRoundedRectangle (track, 6.0f);
        g.setColour (juce::Colour::fromHSV (0.33f * (1.0f - level), 0.85f, 0.9f, 1.0f));
        // The full 204 leaves a margin of 4 on both sides of the track. At least 8 are drawn, so
        // frame 0 shows a stub, and so does frame 1, whose share would be about 6.6.
        g.fillRoundedRectangle (6.0f, top + 6.0f, juce::jmax (204.0f * level, 8.0f), height - 12.0f, 4.0f);
        g.setColour (juce::Colours::black.withAlpha (0.35f));
        g.drawRoundedRectangle (track, 6.0f, 1.0f);
    }

    juce::ImageCache::addImageToCache (strip, cacheKey);
    return strip;
}
