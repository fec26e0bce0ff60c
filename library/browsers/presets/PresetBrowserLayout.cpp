#include "library/browsers/presets/PresetBrowserLayout.h"

namespace
{
    using Area = PresetBrowserLayout::Area;

    constexpr int smallGap = 6, columnInset = 5;

    Area takeTop (Area& area, int height, int gapBelow)
    {
        const auto taken = area.removeFromTop (juce::jmax (0, height));
        area.removeFromTop (juce::jmax (0, gapBelow));
        return taken;
    }

    std::array<Area, 4> getColumnAreas (Area area, const DialogStyleConfig& style)
    {
        const float shares[] { style.showCategoryColumn ? style.categoryColumnFlex : 0.0f,
                               style.showFolderColumn ? style.folderColumnFlex : 0.0f,
                               style.showTagColumn ? style.tagColumnFlex : 0.0f };

        auto total = juce::jmax (style.presetColumnFlex, 0.2f);
        auto usableWidth = area.getWidth();

        for (const auto share : shares)
        {
            total += juce::jmax (0.0f, share);
            usableWidth -= share > 0.0f ? style.columnGap : 0;
        }

        std::array<Area, 4> columns;

        for (size_t i = 0; i < std::size (shares); ++i)
        {
            if (shares[i] > 0.0f)
            {
                columns[i] = area.removeFromLeft (juce::roundToInt (shares[i] / total * (float) juce::jmax (1, usableWidth)));
                area.removeFromLeft (style.columnGap);
            }
        }

        columns.back() = area;
        return columns;
    }
}

PresetBrowserLayout::PresetBrowserLayout (Area browser, const DialogStyleConfig& style)
{
    const auto fit = [] (int space, int padding, int least)    { return juce::jmin (space, juce::jmax (space - padding, least)); };

    dialog = browser.withSizeKeepingCentre (fit (browser.getWidth(), style.dialogWidthPadding, 520),
                                            fit (browser.getHeight(), style.dialogHeightPadding, 360));
    auto content = dialog;
    header = takeTop (content, style.headerHeight, 0);
    closeButton = Area (header).removeFromRight (40).reduced (8);

    content.reduce (style.outerMargin, style.outerMargin);
    takeTop (content, style.contentPadding, 0);

    if (style.showSearchBox)
        searchBox = takeTop (content, style.searchHeight, style.sectionGap);

    placeRowButtons (takeTop (content, style.buttonHeight, style.sectionGap), style);
    columnTitles = getColumnAreas (takeTop (content, (int) std::lround (style.sectionLabelFontSize + 10.0f), 0), style);

    for (auto& title : columnTitles)
        title.reduce (columnInset, 0);

    if (style.showMetadataEditor)
        placeDetails (content, style);

    placeLists (content, style);
}

void PresetBrowserLayout::placeRowButtons (Area row, const DialogStyleConfig& style)
{
    const auto isShown = style.getShownRowButtons();
    auto numLeft = (int) std::count (isShown.begin(), isShown.end(), true);
    const auto width = juce::jmax (80, (row.getWidth() - style.sectionGap * (numLeft - 1)) / juce::jmax (1, numLeft));

    for (size_t i = 0; i < isShown.size(); ++i)
    {
        if (isShown[i])
        {
            rowButtons[i] = row.removeFromLeft (--numLeft == 0 ? row.getWidth() : width).reduced (0, 2);
            row.removeFromLeft (style.sectionGap);
        }
    }
}

void PresetBrowserLayout::placeDetails (Area& content, const DialogStyleConfig& style)
{
    const auto saveHeight = style.showSaveMetadataButton ? juce::jmax (style.buttonHeight, 30) : 0;
    const auto wanted = style.metadataLabelHeight + style.sectionGap + 4 * (style.metadataEditorHeight + smallGap) + saveHeight;
    const auto keptForLists = juce::jmin (content.getHeight() / 3, 140);

    auto section = content.removeFromBottom (juce::jlimit (0, content.getHeight() - keptForLists, wanted)).reduced (2, 0);

    if (! section.isEmpty())
        content.removeFromBottom (style.sectionGap);

    selectionLabel = takeTop (section, style.metadataLabelHeight, smallGap);

    for (auto& editor : editors)
        editor = takeTop (section, style.metadataEditorHeight, &editor == &editors.back() ? style.sectionGap : smallGap);

    saveButton = section.removeFromTop (saveHeight).removeFromLeft (140);
}

void PresetBrowserLayout::placeLists (Area content, const DialogStyleConfig& style)
{
    lists = getColumnAreas (content, style);

    for (size_t i = 0; i < 3; ++i)
        lists[i].reduce (columnInset, 0);

    tagFilterBox = takeTop (lists[2], style.searchHeight, smallGap);
}
