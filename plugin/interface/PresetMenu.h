#pragma once

#include "library/presets/PresetFiles.h"
#include "plugin/PluginProcessor.h"

/** All presets that a drop-down of the interface offers: the plug-in's own, those of its expansions and the user's.
    It lists what there was when it was made. */
class PresetMenu
{
public:
    PresetMenu (ExportedPluginProcessor&, std::vector<PresetFile> presetsOfUser);

    void addTo (juce::ComboBox&) const;

    /** The item of the preset that sounds; 0 when it isn't listed. */
    int findCurrentItem() const;

    /** Without the pack that the item's text begins with. */
    juce::String getName (int itemId) const;

    void choose (int itemId) const;

private:
    struct Item
    {
        int id;
        juce::String name, text;
    };

    struct Section
    {
        juce::String heading;
        std::vector<Item> items;
    };

    ExportedPluginProcessor& processor;
    const std::vector<PresetFile> userPresets;
    Section system { "System Presets", {} }, expansions { "Expansion Presets", {} }, user { "User Presets", {} };
};
