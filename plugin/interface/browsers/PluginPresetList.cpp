#include "plugin/interface/browsers/PluginPresetList.h"

static constexpr int firstRowY = 28, rowHeight = 24;

void PluginPresetList::setExpansion (const Expansion* pack)
{
    names = pack != nullptr ? std::optional (pack->getPresetNames()) : std::nullopt;
    setSelectedRow (0);
}

void PluginPresetList::setSelectedRow (int row)
{
    selectedRow = row;
    repaint();
}

void PluginPresetList::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colour (0xff1e1e1e));
    g.setFont (juce::FontOptions (12.0f));

    if (! names.has_value() || names->isEmpty())
    {
        g.setColour (juce::Colours::grey);
        g.drawText (names.has_value() ? "No presets" : "Select an expansion", getLocalBounds(), juce::Justification::centred);
        return;
    }

    auto area = getLocalBounds().reduced (4);
    g.setColour (juce::Colours::white);
    g.drawText ("Presets:", area.removeFromTop (20), juce::Justification::centredLeft);
    area.removeFromTop (4);
    g.setFont (juce::FontOptions (11.0f));

    for (int i = 0; i < names->size() && ! area.isEmpty(); ++i)
    {
        const auto row = area.removeFromTop (rowHeight);

        if (i == selectedRow)
        {
            g.setColour (juce::Colour (0xff3a5a8a));
            g.fillRoundedRectangle (row.reduced (1).toFloat(), 3.0f);
        }

        g.setColour (i == selectedRow ? juce::Colours::white : juce::Colour (0xffcccccc));
        g.drawText ("  " + (*names)[i].substring (0, 1000), row, juce::Justification::centredLeft);
    }
}

void PluginPresetList::mouseDown (const juce::MouseEvent& event)
{
    const auto row = (event.y - firstRowY) / rowHeight;

    if (! names.has_value() || event.y < firstRowY || row >= names->size())
        return;

    setSelectedRow (row);
    juce::NullCheckedInvocation::invoke (onPresetClicked, row);
}
