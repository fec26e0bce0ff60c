#include "plugin/interface/PresetMenu.h"

#include "model/IDs.h"
#include "services/FileUtil.h"

namespace
{
    // An item's id tells where its preset comes from
    constexpr int placeholderId = 1, firstSystemId = 1000, firstExpansionId = 100000, presetsPerExpansion = 1000, firstUserId = 1000000;
    constexpr int maxExpansions = (firstUserId - firstExpansionId) / presetsPerExpansion;
}

PresetMenu::PresetMenu (ExportedPluginProcessor& plugin, const std::vector<PresetFile>& userPresets) : processor (plugin)
{
    for (int i = 0; i < firstExpansionId - firstSystemId; ++i)
    {
        const auto preset = processor.getEmbeddedPresetTree (i);

        if (! preset.isValid())
            break;

        const auto name = preset.getProperty (IDs::presetName, "Preset " + juce::String (i + 1)).toString();
        system.items.push_back ({ firstSystemId + i, name, name.isNotEmpty() ? name : "Preset " + juce::String (i + 1) });
    }

    if (system.items.size() == 1 && system.items.front().name == "No Presets Found") // what an export without presets holds
        system.items.clear();

    for (int e = 0; e < juce::jmin (maxExpansions, processor.expansionManager.getNumExpansions()); ++e)
    {
        const auto& expansion = *processor.expansionManager.getExpansion (e);
        const auto files = expansion.getPresetFiles();

        for (int p = 0; p < juce::jmin (presetsPerExpansion, files.size()); ++p)
        {
            const auto preset = PresetMetadata::read (files[p]);
            expansions.items.push_back ({ firstExpansionId + presetsPerExpansion * e + p, preset.name,
                                          expansion.name + " / " + preset.getText() });
        }
    }

    for (const auto& [file, preset] : userPresets)
    {
        user.items.push_back ({ firstUserId + userFiles.size(), preset.name, preset.getText() });
        userFiles.add (file);
    }
}

void PresetMenu::addTo (juce::ComboBox& dropDown) const
{
    for (const auto* section : { &system, &expansions, &user })
    {
        if (! section->items.empty())
            dropDown.addSectionHeading (section->heading);

        for (const auto& item : section->items)
            dropDown.addItem (item.text, item.id);
    }

    if (dropDown.getNumItems() == 0)
        dropDown.addItem ("No FX Presets", placeholderId);
}

int PresetMenu::findCurrentItem() const
{
    const auto preset = processor.getCurrentPresetState();
    const auto source = preset[IDs::presetSource].toString();

    // Another preset may have the name of one that is gone: a name counts only among the user's, whose folder can move
    if (source.equalsIgnoreCase ("EXPANSION"))
    {
        const int expansion = preset.getProperty (IDs::presetExpansionIndex, -1),
                  expansionPreset = preset.getProperty (IDs::presetExpansionPresetIndex, -1);

        if (juce::isPositiveAndBelow (expansion, maxExpansions) && juce::isPositiveAndBelow (expansionPreset, presetsPerExpansion))
            return firstExpansionId + presetsPerExpansion * expansion + expansionPreset;
    }
    else if (juce::isPositiveAndBelow (processor.currentEmbeddedPresetIndex, firstExpansionId - firstSystemId))
    {
        return firstSystemId + processor.currentEmbeddedPresetIndex;
    }
    else if (! source.equalsIgnoreCase ("SYSTEM"))
    {
        if (const auto index = userFiles.indexOf (FileUtil::getFile (preset[IDs::presetSourceFile].toString())); index >= 0)
            return firstUserId + index;

        if (const auto name = preset[IDs::presetName].toString().trim(); name.isNotEmpty())
            for (const auto& item : user.items)
                if (item.name == name)
                    return item.id;
    }

    return system.items.empty() && expansions.items.empty() && user.items.empty() ? placeholderId : 0;
}

juce::String PresetMenu::getName (int id) const
{
    for (const auto* section : { &system, &expansions, &user })
        for (const auto& item : section->items)
            if (item.id == id)
                return item.name.isNotEmpty() ? item.name : item.text;

    return {};
}

void PresetMenu::choose (int id) const
{
    if (id >= firstUserId)
    {
        processor.loadPreset (userFiles[id - firstUserId]);
    }
    else if (id >= firstExpansionId)
    {
        const auto expansion = (id - firstExpansionId) / presetsPerExpansion, preset = (id - firstExpansionId) % presetsPerExpansion;

        if (expansion == processor.currentExpansionIndex)
            processor.loadExpansionPreset (preset); // its interface is there already
        else
            processor.loadExpansion (expansion, preset);
    }
    else if (id >= firstSystemId)
    {
        processor.selectEmbeddedPreset (id - firstSystemId);
    }
}
