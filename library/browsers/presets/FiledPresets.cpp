#include "library/browsers/presets/FiledPresets.h"

#include "library/browsers/presets/PresetFiling.h"
#include "library/presets/PresetMetadata.h"
#include "model/IDs.h"

static juce::String orElse (const juce::String& text, const char* fallback)    { return text.isEmpty() ? fallback : text; }

FiledPresets::FiledPresets (InstrumentParameters& instrument)
{
    const PresetFiling filing (instrument);
    auto& allFolders = foldersByCategory[PresetFiling::allCategories];
    std::set<juce::String> tags;

    categories.add (PresetFiling::allCategories);
    categories.mergeArray (filing.getStoredEntries (IDs::userPresetCategories));

    for (const auto* preset : instrument.getAllPresets())
    {
        const auto& node = preset->getNode();
        const Entry entry { preset->getPresetName(), orElse (node[IDs::presetCategory], "FACTORY"),
                            orElse (node[IDs::presetFolder], PresetFiling::defaultFolder),
                            PresetMetadata::parseTags (node[IDs::presetTags]) };

        categories.addIfNotAlreadyThere (entry.category);
        foldersByCategory[entry.category].addIfNotAlreadyThere (entry.folder);
        allFolders.addIfNotAlreadyThere (entry.folder);
        tags.insert (entry.tags.begin(), entry.tags.end());
        entries.push_back (entry);
    }

    allFolders.mergeArray (filing.getStoredEntries (IDs::userPresetFolders));

    for (const auto& tag : tags)
        allTags.add (tag);
}

const FiledPresets::Entry* FiledPresets::getEntry (int presetIndex) const
{
    return juce::isPositiveAndBelow (presetIndex, entries.size()) ? &entries[(size_t) presetIndex] : nullptr;
}

juce::StringArray FiledPresets::getFolders (const juce::String& category) const
{
    const auto found = foldersByCategory.find (category);
    return found != foldersByCategory.end() && ! found->second.isEmpty() ? found->second : juce::StringArray (PresetFiling::defaultFolder);
}

juce::StringArray FiledPresets::getTagsContaining (const juce::String& text) const
{
    juce::StringArray found;

    for (const auto& tag : allTags)
        if (tag.containsIgnoreCase (text))
            found.add (tag);

    return found;
}

juce::Array<int> FiledPresets::find (const juce::String& category, const juce::String& folder, const juce::String& tag,
                                     const juce::String& text) const
{
    const auto isAnyCategory = category == PresetFiling::allCategories;
    const auto placeHasText = category.containsIgnoreCase (text) || folder.containsIgnoreCase (text);
    juce::Array<int> found;

    for (int i = 0; i < (int) entries.size(); ++i)
    {
        const auto& entry = entries[(size_t) i];

        if ((isAnyCategory || entry.category == category) && entry.folder == folder
              && (tag.isEmpty() || entry.tags.contains (tag))
              && (placeHasText || entry.name.containsIgnoreCase (text) || entry.tags.joinIntoString (", ").containsIgnoreCase (text)))
            found.add (i);
    }

    return found;
}
