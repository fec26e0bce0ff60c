#pragma once

#include "model/instrument/InstrumentParameters.h"

/** How an instrument's presets were filed at one moment, ready to be searched. */
class FiledPresets
{
public:
    FiledPresets() = default;
    explicit FiledPresets (InstrumentParameters&);

    struct Entry
    {
        juce::String name, category, folder;
        juce::StringArray tags;
    };

    /** Null when there is no such preset. */
    const Entry* getEntry (int presetIndex) const;

    /** "ALL", the user's, then the others as they come. */
    const juce::StringArray& getCategories() const noexcept    { return categories; }

    /** At least one. */
    juce::StringArray getFolders (const juce::String& category) const;

    /** In alphabetical order. */
    juce::StringArray getTagsContaining (const juce::String& text) const;

    /** Indices of the presets in a folder that have the tag, and the text in their name, place or tags. Both may be empty. */
    juce::Array<int> find (const juce::String& category, const juce::String& folder, const juce::String& tag,
                           const juce::String& text) const;

private:
    std::vector<Entry> entries;
    juce::StringArray categories, allTags;
    std::map<juce::String, juce::StringArray> foldersByCategory;
};
