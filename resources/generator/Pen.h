#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

/** Draws flat shapes and text into a picture of its own, which starts out transparent. */
class Pen
{
public:
    using Area = juce::Rectangle<float>;

    Pen (int width, int height, juce::Typeface::Ptr typefaceToUse = {})
        : image (juce::Image::ARGB, width, height, true, juce::SoftwareImageType()), g (image), typeface (std::move (typefaceToUse))
    {
    }

    void fill (Area area, float corner, const juce::FillType& ink)
    {
        g.setFillType (ink);
        g.fillRoundedRectangle (area, corner);
    }

    void outline (Area area, float corner, float thickness, juce::Colour colour)
    {
        g.setColour (colour);
        g.drawRoundedRectangle (area, corner, thickness);
    }

    void card (Area area, float corner, juce::Colour inside, juce::Colour edge)
    {
        fill (area, corner, inside);
        outline (area.reduced (0.5f), corner, 1.2f, edge);
    }

    void disc (Area area, const juce::FillType& ink)
    {
        g.setFillType (ink);
        g.fillEllipse (area);
    }

    void ring (Area area, float thickness, juce::Colour colour)
    {
        g.setColour (colour);
        g.drawEllipse (area, thickness);
    }

    void line (juce::Line<float> line, float thickness, juce::Colour colour)
    {
        g.setColour (colour);
        g.drawLine (line, thickness);
    }

    /** With round joints and ends. */
    void curve (const juce::Path& path, float thickness, const juce::FillType& ink)
    {
        g.setFillType (ink);
        g.strokePath (path, { thickness, juce::PathStrokeType::curved, juce::PathStrokeType::rounded });
    }

    enum Weight { plain, bold };

    /** Bold is the one typeface made thicker, so that the picture doesn't depend on the fonts of the computer that builds. */
    void write (const juce::String& text, Area area, float height, Weight weight, juce::Colour colour,
                juce::Justification justification = juce::Justification::centredLeft)
    {
        const auto options = juce::FontOptions (typeface).withHeight (height).withKerningFactor (weight == bold ? 0.03f : 0.0f);

        juce::GlyphArrangement glyphs;
        glyphs.addCurtailedLineOfText (options, text, 0.0f, 0.0f, area.getWidth(), true);
        glyphs.justifyGlyphs (0, glyphs.getNumGlyphs(), area.getX(), area.getY(), area.getWidth(), area.getHeight(), justification);

        juce::Path letters;
        glyphs.createPath (letters);

        g.beginTransparencyLayer (colour.getFloatAlpha()); // the thickening overlaps the letters
        g.setColour (colour.withAlpha (1.0f));
        g.fillPath (letters);

        if (weight == bold)
            g.strokePath (letters, juce::PathStrokeType (0.04f * height));

        g.endTransparencyLayer();
    }

    static juce::ColourGradient across (juce::Colour left, float x1, juce::Colour right, float x2)
    {
        return juce::ColourGradient::horizontal (left, x1, right, x2);
    }

    static juce::ColourGradient down (juce::Colour top, float y1, juce::Colour bottom, float y2)
    {
        return juce::ColourGradient::vertical (top, y1, bottom, y2);
    }

    static juce::Colour white (float alpha)    { return juce::Colours::white.withAlpha (alpha); }
    static juce::Colour black (float alpha)    { return juce::Colours::black.withAlpha (alpha); }

    juce::Image image;
    juce::Graphics g;

private:
    juce::Typeface::Ptr typeface;
};
