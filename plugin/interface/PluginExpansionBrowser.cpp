#include "plugin/interface/PluginExpansionBrowser.h"

PluginExpansionBrowser::PluginExpansionBrowser (ExportedPluginProcessor&)    { setOpaque (true); }

void PluginExpansionBrowser::paint (juce::Graphics& g) // LATER: the packs and their presets
{
    g.fillAll (juce::Colour (0xff151a1d));
    g.setColour (juce::Colours::white);
    g.setFont (juce::FontOptions (18.0f, juce::Font::bold));
    g.drawText ("Expansion Browser", getLocalBounds(), juce::Justification::centred);
}
