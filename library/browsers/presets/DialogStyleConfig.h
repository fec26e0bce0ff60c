#pragma once

#include <juce_graphics/juce_graphics.h>
#include <juce_data_structures/juce_data_structures.h>

/** Look and measures of the preset browser. */
struct DialogStyleConfig
{
    /** Takes over what the node holds: a value's property is the prefix and its name with a capital, "presetBrowserCornerRadius". */
    void loadFromState (const juce::ValueTree& state, const juce::String& prefix);

    /** From left to right. */
    std::array<bool, 4> getShownColumns() const       { return { showCategoryColumn, showFolderColumn, showTagColumn, true }; }

    std::array<bool, 4> getShownRowButtons() const
    {
        return { showNewPresetButton, showNewCategoryButton, showNewFolderButton, showClearTagButton };
    }

    juce::Colour backgroundColorStart { 0xff202020 }, backgroundColorEnd { 0xff101010 },
                 headerColorStart { 0xff3d7cb9 }, headerColorEnd { 0xff2a5580 },
                 borderColor { 0xff3d7cb9 }, titleTextColor { 0xffffffff }, textColor { 0xffd3d3d3 },
                 buttonColorNormal { 0xff3d7cb9 }, buttonTextColor { 0xffffffff },
                 inputBackgroundColor { 0xff202020 }, inputBorderColor { 0xff444444 },
                 selectedItemColor { 0xff3d7cb9 }, selectedItemTextColor { 0xffffffff },
                 overlayColor { 0xff000000 }, shadowColor { 0xff000000 };

    float borderThickness = 1.5f, cornerRadius = 10.0f, shadowRadius = 5.0f, overlayOpacity = 0.0f, shadowOpacity = 0.7f;
    float titleFontSize = 18.0f, sectionLabelFontSize = 12.0f, listFontSize = 14.0f, metadataFontSize = 14.0f, buttonFontSize = 14.0f;

    int dialogWidthPadding = 100, dialogHeightPadding = 100, outerMargin = 15, contentPadding = 10, sectionGap = 8, columnGap = 10;
    int headerHeight = 50, searchHeight = 28, buttonHeight = 28, metadataEditorHeight = 28, metadataLabelHeight = 24;
    int categoryRowHeight = 30, folderRowHeight = 30, tagRowHeight = 28, presetRowHeight = 30;

    float categoryColumnFlex = 1.0f, folderColumnFlex = 1.0f, tagColumnFlex = 1.0f, presetColumnFlex = 1.6f;

    bool showCloseButton = true, showSearchBox = true, showCategoryColumn = true, showFolderColumn = true, showTagColumn = true,
         showMetadataEditor = false, showNewPresetButton = true, showNewCategoryButton = true, showNewFolderButton = true,
         showClearTagButton = true, showSaveMetadataButton = true;
};
