#pragma once

#include "library/presets/PresetFiles.h"

#include <map>

/** The presets of a plug-in and those in its user's folder, by category, folder and tag. A preset's index is its position in
    presetFiles. */
struct PresetIndex
{
    /** The plug-in's own presets come first and have no file. For the others the path gives category and folder, whatever
        the file says. Empty folders are listed too. */
    static PresetIndex scan (const juce::File& root, const std::vector<juce::ValueTree>& ownPresets = {});

    /** Two categories that are no folders: one gathers all presets, the other the favourites. */
    static constexpr const char* all = "ALL";
    static constexpr const char* favorites = "FAVORITES";

    static constexpr const char* factory = "FACTORY"; // of the plug-in's own presets without a category

    /** True for one of the plug-in's own, whose index is the same there. */
    bool isOwn (int preset) const    { return preset >= 0 && preset < presetFiles.size() - (int) found.size(); }

    juce::Array<int> getAll() const;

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
    void addPreset (const juce::File&, const PresetMetadata&, const juce::String& category, const juce::String& folder);
};
