#include "mapping/zones/ZoneLettering.h"

const ZoneLettering::Letter& ZoneLettering::getLetter (juce::juce_wchar character)
{
    const auto [place, isNew] = letters.try_emplace (character);
    auto& letter = place->second;

    if (isNew)
    {
        letter.glyphs.addLineOfText (font, juce::String::charToString (character), 0.0f, font.getAscent());
        letter.width = letter.glyphs.getBoundingBox (0, -1, true).getWidth();
    }

    return letter;
}

void ZoneLettering::draw (juce::Graphics& g, const juce::String& name, juce::Rectangle<int> zone)
{
    const juce::Graphics::ScopedSaveState state (g);
    g.reduceClipRegion (zone);
    g.setColour (juce::Colours::white);

    const auto area = zone.toFloat().reduced (2.0f, 1.0f);
    auto width = 0.0f;

    for (const auto character : name)
        width += getLetter (character).width;

    if (width <= area.getWidth())
    {
        g.setFont (font);
        g.drawText (name, area, juce::Justification::topLeft, false);
        return;
    }

    auto y = area.getY();

    for (const auto character : name)
    {
        if (y >= area.getBottom())
            break;

        const auto& letter = getLetter (character);
        const auto squeeze = juce::jmin (1.0f, (float) (zone.getWidth() - 1) / juce::jmax (1.0f, letter.width));
        const auto x = area.getCentreX() - squeeze * letter.width / 2.0f;
        letter.glyphs.draw (g, juce::AffineTransform::scale (squeeze, 1.0f).translated (x, y));
        y += font.getHeight();
    }
}
