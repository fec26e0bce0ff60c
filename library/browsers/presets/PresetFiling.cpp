#include "library/browsers/presets/PresetFiling.h"

#include "library/presets/PresetFiles.h"
#include "model/IDs.h"

/** The bar parts the entries of a stored list. */
static juce::String toEntry (const juce::String& name)    { return name.replaceCharacter ('|', ' ').trim(); }

juce::StringArray PresetFiling::getStoredEntries (const juce::Identifier& list) const
{
    auto entries = juce::StringArray::fromTokens (instrument.getInstrumentState()[list].toString(), "|", {});
    entries.trim();
    entries.removeEmptyStrings();
    entries.removeDuplicates (false);
    return entries;
}

void PresetFiling::storeEntry (const juce::Identifier& list, const juce::String& name)
{
    const auto entry = toEntry (name);
    auto entries = getStoredEntries (list);

    if (entry.isNotEmpty() && entry != allCategories && entries.addIfNotAlreadyThere (entry))
        instrument.getInstrumentState().setProperty (list, entries.joinIntoString ("|"), nullptr);
}

//==============================================================================
PresetFiling::Metadata PresetFiling::getMetadata (const PresetParameters& preset)
{
    const auto& node = preset.getNode();

    return { preset.getPresetName(), node.getProperty (IDs::presetCategory, userCategory),
             node.getProperty (IDs::presetFolder, defaultFolder), node[IDs::presetTags] };
}

juce::String PresetFiling::makeUniquePresetName() const    { return makeUniqueName ("New Preset", instrument.getPresetNames()); }

void PresetFiling::applyPresetMetadata (PresetParameters& preset, const Metadata& metadata)
{
    preset.setPresetName (metadata.name.isEmpty() ? makeUniquePresetName() : metadata.name);
    file (preset.getNode(), metadata);
}

void PresetFiling::createPreset (const juce::String& category, const juce::String& folder, const juce::String& tags)
{
    instrument.addPreset (makeUniquePresetName());
    file (instrument.getAllPresets().back()->getNode(), { {}, category, folder, tags });
    instrument.selectPreset (instrument.getNumPresets() - 1);
}

void PresetFiling::file (juce::ValueTree preset, const Metadata& metadata)
{
    auto category = toEntry (metadata.category), folder = toEntry (metadata.folder);

    if (category.isEmpty() || category == allCategories)
        category = userCategory;

    if (folder.isEmpty())
        folder = defaultFolder;

    storeEntry (IDs::userPresetCategories, category);
    storeEntry (IDs::userPresetFolders, folder);

    preset.setProperty (IDs::presetCategory, category, nullptr)
          .setProperty (IDs::presetFolder, folder, nullptr)
          .setProperty (IDs::presetTags, metadata.tags, nullptr);

    if (! preset.hasProperty (IDs::presetSource))
        preset.setProperty (IDs::presetSource, userCategory, nullptr);
}
