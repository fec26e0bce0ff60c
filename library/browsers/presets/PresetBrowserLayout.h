#pragma once

#include "library/browsers/presets/DialogStyleConfig.h"

#include <array>

/** Where the parts of a preset browser of this size and style stand. A hidden part has an empty place. */
struct PresetBrowserLayout
{
    using Area = juce::Rectangle<int>;

    PresetBrowserLayout (Area browser, const DialogStyleConfig&);

    Area dialog, header, closeButton, searchBox;
    std::array<Area, 4> rowButtons;     // new preset, new category, new folder, clear tag
    std::array<Area, 4> columnTitles;   // categories, folders, tags, presets
    std::array<Area, 4> lists;
    Area tagFilterBox;

    Area selectionLabel, saveButton;
    std::array<Area, 4> editors;        // name, category, folder, tags

private:
    void placeRowButtons (Area row, const DialogStyleConfig&);
    void placeDetails (Area& content, const DialogStyleConfig&);
    void placeLists (Area content, const DialogStyleConfig&);
};
