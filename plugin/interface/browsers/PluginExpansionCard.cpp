#include "plugin/interface/browsers/PluginExpansionCard.h"

/** A pack's texts can be of any length, and laying out a megabyte would stop the host. */
static juce::String shortened (const juce::String& text)    { return text.substring (0, 1000); }

PluginExpansionCard::PluginExpansionCard (const Expansion& shownPack)
    : Component (shortened (shownPack.name)),
      pack (shownPack),
      origin (shortened ((pack.author.isNotEmpty() ? "by " + pack.author + "  " : juce::String()) + "v" + pack.version)),
      contents (juce::String (pack.getPresetFiles().size()) + " presets" + (pack.hasGUISkin() ? "  |  GUI Skin" : "")),
      description (shortened (pack.description))
{
}

void PluginExpansionCard::setSelected (bool shouldBeSelected)
{
    if (std::exchange (selected, shouldBeSelected) != shouldBeSelected)
        repaint();
}

void PluginExpansionCard::paint (juce::Graphics& g)
{
    const auto frame = getLocalBounds().reduced (3).toFloat();
    g.setColour (juce::Colour (selected ? 0xff3a5a8a : 0xff2a2a2a));
    g.fillRoundedRectangle (frame, 6.0f);
    g.setColour (juce::Colour (selected ? 0xff5599dd : 0xff444444));
    g.drawRoundedRectangle (frame, 6.0f, selected ? 2.0f : 1.0f);

    auto area = getLocalBounds().reduced (8);
    const auto bannerArea = area.removeFromLeft (70);
    area.removeFromLeft (8);

    if (const auto banner = pack.getBanner(); banner.isValid())
    {
        g.drawImage (banner, bannerArea.reduced (2).toFloat(),
                     juce::RectanglePlacement::centred | juce::RectanglePlacement::onlyReduceInSize);
    }
    else
    {
        g.setColour (juce::Colour (0xff333333));
        g.fillRoundedRectangle (bannerArea.reduced (2).toFloat(), 4.0f);
        g.setColour (juce::Colours::grey);
        g.setFont (juce::FontOptions (9.0f));
        g.drawText ("No Image", bannerArea, juce::Justification::centred);
    }

    const auto drawLine = [&] (const juce::String& text, juce::Colour colour, const juce::FontOptions& font, int height)
    {
        g.setColour (colour);
        g.setFont (font);
        g.drawText (text, area.removeFromTop (height), juce::Justification::centredLeft);
    };

    drawLine (getName(), juce::Colours::white,      juce::FontOptions (14.0f, juce::Font::bold), 20);
    drawLine (origin,    juce::Colours::lightgrey,  juce::FontOptions (11.0f), 16);
    drawLine (contents,  juce::Colour (0xffaaaaaa), juce::FontOptions (10.0f), 14);

    g.setColour (juce::Colour (0xff888888));
    g.drawFittedText (description, area.reduced (0, 2), juce::Justification::topLeft, 2);
}
