#include "plugin/interface/browsers/PluginPresetList.h"

PluginPresetList::PluginPresetList()
{
    list.setRowHeight (24);
    list.setWantsKeyboardFocus (false); // its arrow keys would select what doesn't sound
    list.setColour (juce::ListBox::backgroundColourId, juce::Colours::transparentBlack);
    addAndMakeVisible (list);
}

void PluginPresetList::setExpansion (const Expansion* pack)
{
    names = pack != nullptr ? std::optional (pack->getPresetNames()) : std::nullopt;
    list.updateContent();
    setSelectedRow (-1);
    repaint();
}

void PluginPresetList::resized()
{
    list.setBounds (getLocalBounds().reduced (4).withTrimmedTop (24));
    list.scrollToEnsureRowIsOnscreen (getSelectedRow());
}

void PluginPresetList::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colour (0xff1e1e1e));
    g.setFont (juce::FontOptions (12.0f));

    if (getNumRows() > 0)
    {
        g.setColour (juce::Colours::white);
        g.drawText ("Presets:", getLocalBounds().reduced (4).removeFromTop (20), juce::Justification::centredLeft);
    }
    else
    {
        g.setColour (juce::Colours::grey);
        g.drawText (names.has_value() ? "No presets" : "Select an expansion", getLocalBounds(), juce::Justification::centred);
    }
}

void PluginPresetList::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool isSelected)
{
    const juce::Rectangle<int> area (width, height);

    if (isSelected)
    {
        g.setColour (juce::Colour (0xff3a5a8a));
        g.fillRoundedRectangle (area.reduced (1).toFloat(), 3.0f);
    }

    g.setColour (isSelected ? juce::Colours::white : juce::Colour (0xffcccccc));
    g.setFont (juce::FontOptions (11.0f));
    g.drawText ("  " + (*names)[row].substring (0, 1000), area, juce::Justification::centredLeft);
}
