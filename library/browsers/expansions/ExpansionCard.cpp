#include "library/browsers/expansions/ExpansionCard.h"

ExpansionCard::ExpansionCard (Expansion* pack, int indexOfPack) : expansion (pack), index (indexOfPack)
{
    ThemeManager::getInstance().addListener (this);
}

ExpansionCard::~ExpansionCard()
{
    ThemeManager::getInstance().removeListener (this);
}

void ExpansionCard::setHighlighted (bool shouldBeHighlighted)
{
    highlighted = shouldBeHighlighted;
    repaint();
}

void ExpansionCard::paint (juce::Graphics& g)
{
    const auto& theme = ThemeManager::getInstance().getCurrentTheme();
    const auto body = getLocalBounds().toFloat().reduced (2.0f);

    g.setColour (highlighted ? theme.accent.withAlpha (0.15f) : theme.surface);
    g.fillRoundedRectangle (body, 6.0f);
    g.setColour (highlighted ? theme.accent : theme.surface.brighter (0.1f));
    g.drawRoundedRectangle (body, 6.0f, highlighted ? 2.0f : 1.0f);

    if (expansion == nullptr)
        return;

    auto area = getLocalBounds().reduced (8);
    paintBanner (g, area.removeFromLeft (80), theme);
    area.removeFromLeft (10);

    const auto drawRow = [&] (const juce::String& text, juce::Colour colour, float fontHeight, int rowHeight)
    {
        g.setColour (colour);
        g.setFont (juce::FontOptions (fontHeight));
        g.drawText (text.substring (0, 1000), area.removeFromTop (rowHeight), juce::Justification::centredLeft);
    };

    drawRow (expansion->name, theme.text, 16.0f, 22);
    drawRow ((expansion->author.isNotEmpty() ? "by " + expansion->author + "  |  " : juce::String()) + "v" + expansion->version,
             theme.text.withAlpha (0.6f), 12.0f, 18);

    if (expansion->description.isNotEmpty())
        drawRow (expansion->description, theme.text.withAlpha (0.6f), 11.0f, 16);

    drawRow (juce::String (expansion->getPresetFiles().size()) + " presets"
               + (expansion->hasGUISkin() ? "  |  Has GUI Skin" : "")
               + (expansion->productId.isNotEmpty() ? "  |  CobaltForge" : ""),
             theme.accent.withAlpha (0.7f), 11.0f, 16);
}

void ExpansionCard::paintBanner (juce::Graphics& g, juce::Rectangle<int> area, const Theme& theme) const
{
    if (const auto banner = expansion->getBanner(); banner.isValid())
    {
        g.setOpacity (1.0f);
        g.drawImage (banner, area.toFloat(), juce::RectanglePlacement::centred | juce::RectanglePlacement::onlyReduceInSize);
        return;
    }

    g.setColour (theme.surface.brighter (0.05f));
    g.fillRoundedRectangle (area.reduced (2).toFloat(), 4.0f);
    g.setColour (theme.text.withAlpha (0.3f));
    g.setFont (juce::FontOptions (10.0f));
    g.drawText ("No Image", area, juce::Justification::centred);
}
