#include "marketplace/home/HomePainter.h"

void HomePainter::line (const juce::String& text, Area area, juce::Colour colour, const juce::Font& font, juce::Justification place) const
{
    if (! g.clipRegionIntersects (area.getSmallestIntegerContainer()))
        return;

    g.setColour (colour);
    g.setFont (font);
    g.drawText (text.substring (0, 300), area, place, true); // a stranger's text may be of any length
}

void HomePainter::paragraph (const juce::String& text, Area area, juce::Colour colour, const juce::Font& font, int maxLines,
                             juce::Justification place) const
{
    g.setColour (colour);
    g.setFont (font);
    g.drawFittedText (text, area.toNearestIntEdges(), place, maxLines);
}

void HomePainter::box (Area area, juce::Colour fill, juce::Colour outline, float cornerSize, float thickness) const
{
    g.setColour (fill);
    g.fillRoundedRectangle (area, cornerSize);
    g.setColour (outline);
    g.drawRoundedRectangle (area, cornerSize, thickness);
}

void HomePainter::pill (const juce::String& text, Area area, juce::Colour colour, float fontHeight) const
{
    box (area.withHeight (22.0f), colour.withAlpha (0.16f), colour.withAlpha (0.8f), 11.0f);
    line (text, area, colour, bold (fontHeight), juce::Justification::centred);
}

void HomePainter::header (Area& area, const juce::String& title, const juce::String& subtitle) const
{
    line (title, area.removeFromTop (26.0f), theme.text, bold (18.0f));
    line (subtitle, area.removeFromTop (18.0f), softText, plain (13.5f));
}
