#pragma once

#include "library/presets/PresetFiles.h"

#include <map>

/** The preset files below one folder, by category, folder and tag. A preset's index is its position in presetFiles. */
struct PresetIndex
{
    /** The path gives category and folder, whatever the file says. Empty folders are listed too. */
    static PresetIndex scan (const juce::File& root);

    /** Two categories that are no folders: one gathers all presets, the other the favourites. */
    static constexpr const char* all = "ALL";
    static constexpr const char* favorites = "FAVORITES";

    std::vector<PresetFile> found;

    juce::Array<juce::File> presetFiles;
    juce::StringArray presetNames, presetCategories, presetFolders;
    juce::Array<bool> presetFavorites;
    juce::Array<int> presetRatings;
    juce::Array<juce::StringArray> presetTagLists;

    juce::StringArray categories, allTags;
    std::map<juce::String, juce::StringArray> categoryFolders;
    std::map<juce::String, std::map<juce::String, juce::Array<int>>> folderPresetIndices; // by category, then by folder

private:
    void addFolder (const juce::String& category, const juce::String& folder);
    void addPreset (const PresetFile&, const juce::File& root);
};
