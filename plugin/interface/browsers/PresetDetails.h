#pragma once

#include "library/presets/PresetIndex.h"
#include "plugin/interface/browsers/BrowserField.h"

/** The lower part of the preset browser: what the selected preset is called, where it is filed and how it is liked. */
class PresetDetails final : public juce::Component
{
public:
    PresetDetails();

    /** Empties the fields when there is no such preset. Calls no handler. */
    void show (const PresetIndex&, int preset);

    int getRating() const    { return juce::jmax (0, ratingBox.getSelectedId() - 1); }

    /** With less than the full height, the fields stand side by side. */
    static constexpr int leastFullHeight = 210, compactHeight = 92;

    void resized() override;

    juce::Label selectionLabel;
    BrowserField nameEditor { "Preset Name" }, categoryEditor { "Category" }, folderEditor { "Folder" }, tagsEditor { "Tags" };
    juce::ToggleButton favoriteToggle { "Favorite" };
    juce::ComboBox ratingBox { "Rating" };
    juce::TextButton saveMetadataButton { "Save Metadata" }, deletePresetButton { "Delete Preset" };
};
