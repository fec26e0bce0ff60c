#pragma once

#include "model/instrument/InstrumentParameters.h"

/** Files an instrument's presets by category, folder and tags. Only renaming and selecting can be undone. */
class PresetFiling
{
public:
    explicit PresetFiling (InstrumentParameters& instrumentToFile) : instrument (instrumentToFile) {}

    /** Stands for every category; nothing is filed under it. */
    static constexpr auto allCategories = "ALL";
    static constexpr auto userCategory = "USER", defaultFolder = "General";

    struct Metadata
    {
        juce::String name, category, folder, tags;
    };

    /** As the user edits it. */
    static Metadata getMetadata (const PresetParameters&);

    /** What is left empty gets a default. */
    void applyPresetMetadata (PresetParameters&, const Metadata&);

    /** Adds a preset with a free name at this place, and selects it. */
    void createPreset (const juce::String& category, const juce::String& folder, const juce::String& tags);

    /** The user's categories or folders, which exist without a preset in them: userPresetCategories or userPresetFolders. */
    juce::StringArray getStoredEntries (const juce::Identifier& list) const;
    void storeEntry (const juce::Identifier& list, const juce::String& entry);

private:
    juce::String makeUniquePresetName() const;
    void file (juce::ValueTree preset, const Metadata&);

    InstrumentParameters& instrument;
};
