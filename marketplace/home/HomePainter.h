#pragma once

#include "widgets/themes/ThemeManager.h"

/** The shapes and kinds of text that the Home page is drawn with, in the current theme. For one paint. */
struct HomePainter
{
    using Area = juce::Rectangle<float>;

    explicit HomePainter (juce::Graphics& graphics) : g (graphics) {}

    static juce::Font plain (float height)    { return juce::FontOptions (height); }
    static juce::Font bold (float height)     { return juce::FontOptions (height, juce::Font::bold); }

    /** One line, cut with an ellipsis. */
    void line (const juce::String&, Area, juce::Colour, const juce::Font&, juce::Justification = juce::Justification::topLeft) const;
    void paragraph (const juce::String&, Area, juce::Colour, const juce::Font&, int maxLines,
                    juce::Justification = juce::Justification::topLeft) const;

    void box (Area, juce::Colour fill, juce::Colour outline, float cornerSize, float thickness = 1.0f) const;
    void card (Area area) const    { box (area, theme.card, faintBorder, 14.0f); }

    /** A rounded label at the top of the area, with its text in the area's middle. */
    void pill (const juce::String&, Area, juce::Colour, float fontHeight = 11.0f) const;

    /** Takes its 44 pixels off the top of the area. */
    void header (Area&, const juce::String& title, const juce::String& subtitle) const;

    juce::Graphics& g;
    const Theme& theme = ThemeManager::getInstance().getCurrentTheme();
    const juce::Colour secondAccent = theme.accent.withRotatedHue (0.14f),
                       softText = theme.text.withAlpha (0.72f),
                       faintText = theme.text.withAlpha (0.6f),
                       faintBorder = theme.border.withAlpha (0.55f);
};
