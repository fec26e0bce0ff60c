#include "designer/inspector/PresetBrowserRows.h"

#include "designer/inspector/InspectorRows.h"
#include "model/IDs.h"

static RowTable bindTo (const juce::ValueTree& styles, RowTable rows)
{
    for (auto& row : rows)
        row.kind = Rows::of (styles, row.kind);

    return rows;
}

RowTable getPresetBrowserColourRows (const juce::ValueTree& styles)
{
    return bindTo (styles,
    {
        { "PB Background Start", IDs::presetBrowserBackgroundColorStart,  Rows::colour() },
        { "PB Background End",   IDs::presetBrowserBackgroundColorEnd,    Rows::colour() },
        { "PB Header Start",     IDs::presetBrowserHeaderColorStart,      Rows::colour() },
        { "PB Header End",       IDs::presetBrowserHeaderColorEnd,        Rows::colour() },
        { "PB Border Color",     IDs::presetBrowserBorderColor,           Rows::colour() },
        { "PB Title Color",      IDs::presetBrowserTitleTextColor,        Rows::colour() },
        { "PB Text Color",       IDs::presetBrowserTextColor,             Rows::colour() },
        { "PB Button Color",     IDs::presetBrowserButtonColorNormal,     Rows::colour() },
        { "PB Button Text",      IDs::presetBrowserButtonTextColor,       Rows::colour() },
        { "PB Selected Item",    IDs::presetBrowserSelectedItemColor,     Rows::colour() },
        { "PB Selected Text",    IDs::presetBrowserSelectedItemTextColor, Rows::colour() },
        { "PB Input Background", IDs::presetBrowserInputBackgroundColor,  Rows::colour() },
        { "PB Input Border",     IDs::presetBrowserInputBorderColor,      Rows::colour() },
        { "PB Overlay Color",    IDs::presetBrowserOverlayColor,          Rows::colour() },
        { "PB Shadow Color",     IDs::presetBrowserShadowColor,           Rows::colour() }
    });
}

RowTable getPresetBrowserLayoutRows (const juce::ValueTree& styles)
{
    return bindTo (styles,
    {
        { "PB Width Padding",             IDs::presetBrowserDialogWidthPadding,     Rows::slider ({ 0, 300, 1 }) },
        { "PB Height Padding",            IDs::presetBrowserDialogHeightPadding,    Rows::slider ({ 0, 300, 1 }) },
        { "PB Outer Margin",              IDs::presetBrowserOuterMargin,            Rows::slider ({ 0, 40, 1 }) },
        { "PB Content Padding",           IDs::presetBrowserContentPadding,         Rows::slider ({ 0, 40, 1 }) },
        { "PB Section Gap",               IDs::presetBrowserSectionGap,             Rows::slider ({ 0, 30, 1 }) },
        { "PB Column Gap",                IDs::presetBrowserColumnGap,              Rows::slider ({ 0, 30, 1 }) },
        { "PB Border Thickness",          IDs::presetBrowserBorderThickness,        Rows::slider ({ 0, 8, 0.1 }) },
        { "PB Corner Radius",             IDs::presetBrowserCornerRadius,           Rows::slider ({ 0, 30, 0.5 }) },
        { "PB Shadow Radius",             IDs::presetBrowserShadowRadius,           Rows::slider ({ 0, 20, 0.5 }) },
        { "PB Overlay Opacity",           IDs::presetBrowserOverlayOpacity,         Rows::slider ({ 0, 1, 0.01 }) },
        { "PB Shadow Opacity",            IDs::presetBrowserShadowOpacity,          Rows::slider ({ 0, 1, 0.01 }) },
        { "PB Header Height",             IDs::presetBrowserHeaderHeight,           Rows::slider ({ 20, 120, 1 }) },
        { "PB Search Height",             IDs::presetBrowserSearchHeight,           Rows::slider ({ 20, 60, 1 }) },
        { "PB Button Height",             IDs::presetBrowserButtonHeight,           Rows::slider ({ 20, 60, 1 }) },
        { "PB Metadata Editor Height",    IDs::presetBrowserMetadataEditorHeight,   Rows::slider ({ 20, 60, 1 }) },
        { "PB Metadata Label Height",     IDs::presetBrowserMetadataLabelHeight,    Rows::slider ({ 16, 40, 1 }) },
        { "PB Title Font",                IDs::presetBrowserTitleFontSize,          Rows::slider ({ 10, 36, 1 }) },
        { "PB Section Label Font",        IDs::presetBrowserSectionLabelFontSize,   Rows::slider ({ 8, 24, 1 }) },
        { "PB List Font",                 IDs::presetBrowserListFontSize,           Rows::slider ({ 8, 24, 1 }) },
        { "PB Metadata Font",             IDs::presetBrowserMetadataFontSize,       Rows::slider ({ 8, 24, 1 }) },
        { "PB Button Font",               IDs::presetBrowserButtonFontSize,         Rows::slider ({ 8, 24, 1 }) },
        { "PB Category Row Height",       IDs::presetBrowserCategoryRowHeight,      Rows::slider ({ 18, 60, 1 }) },
        { "PB Folder Row Height",         IDs::presetBrowserFolderRowHeight,        Rows::slider ({ 18, 60, 1 }) },
        { "PB Tag Row Height",            IDs::presetBrowserTagRowHeight,           Rows::slider ({ 18, 60, 1 }) },
        { "PB Preset Row Height",         IDs::presetBrowserPresetRowHeight,        Rows::slider ({ 18, 60, 1 }) },
        { "PB Category Width",            IDs::presetBrowserCategoryColumnFlex,     Rows::slider ({ 0.2, 4, 0.1 }) },
        { "PB Folder Width",              IDs::presetBrowserFolderColumnFlex,       Rows::slider ({ 0.2, 4, 0.1 }) },
        { "PB Tag Width",                 IDs::presetBrowserTagColumnFlex,          Rows::slider ({ 0.2, 4, 0.1 }) },
        { "PB Preset Width",              IDs::presetBrowserPresetColumnFlex,       Rows::slider ({ 0.2, 6, 0.1 }) },
        { "PB Show Close Button",         IDs::presetBrowserShowCloseButton,        Rows::toggle ("Enabled") },
        { "PB Show Search",               IDs::presetBrowserShowSearchBox,          Rows::toggle ("Enabled") },
        { "PB Show Categories",           IDs::presetBrowserShowCategoryColumn,     Rows::toggle ("Enabled") },
        { "PB Show Folders",              IDs::presetBrowserShowFolderColumn,       Rows::toggle ("Enabled") },
        { "PB Show Tags",                 IDs::presetBrowserShowTagColumn,          Rows::toggle ("Enabled") },
        { "PB Show Metadata Editor",      IDs::presetBrowserShowMetadataEditor,     Rows::toggle ("Enabled") },
        { "PB Show New Preset Button",    IDs::presetBrowserShowNewPresetButton,    Rows::toggle ("Enabled") },
        { "PB Show New Category Button",  IDs::presetBrowserShowNewCategoryButton,  Rows::toggle ("Enabled") },
        { "PB Show New Folder Button",    IDs::presetBrowserShowNewFolderButton,    Rows::toggle ("Enabled") },
        { "PB Show Clear Tag Button",     IDs::presetBrowserShowClearTagButton,     Rows::toggle ("Enabled") },
        { "PB Show Save Metadata Button", IDs::presetBrowserShowSaveMetadataButton, Rows::toggle ("Enabled") }
    });
}
