#include "designer/inspector/PresetBrowserRows.h"

#include "designer/inspector/InspectorRows.h"
#include "library/browsers/presets/DialogStyleConfig.h"
#include "model/IDs.h"

/** What the project hasn't set shows as the browser draws it. */
static const DialogStyleConfig standard;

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
        { "PB Background Start", IDs::presetBrowserBackgroundColorStart,  Rows::colour(), standard.backgroundColorStart.toString() },
        { "PB Background End",   IDs::presetBrowserBackgroundColorEnd,    Rows::colour(), standard.backgroundColorEnd.toString() },
        { "PB Header Start",     IDs::presetBrowserHeaderColorStart,      Rows::colour(), standard.headerColorStart.toString() },
        { "PB Header End",       IDs::presetBrowserHeaderColorEnd,        Rows::colour(), standard.headerColorEnd.toString() },
        { "PB Border Color",     IDs::presetBrowserBorderColor,           Rows::colour(), standard.borderColor.toString() },
        { "PB Title Color",      IDs::presetBrowserTitleTextColor,        Rows::colour(), standard.titleTextColor.toString() },
        { "PB Text Color",       IDs::presetBrowserTextColor,             Rows::colour(), standard.textColor.toString() },
        { "PB Button Color",     IDs::presetBrowserButtonColorNormal,     Rows::colour(), standard.buttonColorNormal.toString() },
        { "PB Button Text",      IDs::presetBrowserButtonTextColor,       Rows::colour(), standard.buttonTextColor.toString() },
        { "PB Selected Item",    IDs::presetBrowserSelectedItemColor,     Rows::colour(), standard.selectedItemColor.toString() },
        { "PB Selected Text",    IDs::presetBrowserSelectedItemTextColor, Rows::colour(), standard.selectedItemTextColor.toString() },
        { "PB Input Background", IDs::presetBrowserInputBackgroundColor,  Rows::colour(), standard.inputBackgroundColor.toString() },
        { "PB Input Border",     IDs::presetBrowserInputBorderColor,      Rows::colour(), standard.inputBorderColor.toString() },
        { "PB Overlay Color",    IDs::presetBrowserOverlayColor,          Rows::colour(), standard.overlayColor.toString() },
        { "PB Shadow Color",     IDs::presetBrowserShadowColor,           Rows::colour(), standard.shadowColor.toString() }
    });
}

RowTable getPresetBrowserLayoutRows (const juce::ValueTree& styles)
{
    return bindTo (styles,
    {
        { "PB Width Padding", IDs::presetBrowserDialogWidthPadding,
          Rows::slider ({ 0, 300, 1 }), standard.dialogWidthPadding },
        { "PB Height Padding", IDs::presetBrowserDialogHeightPadding,
          Rows::slider ({ 0, 300, 1 }), standard.dialogHeightPadding },
        { "PB Outer Margin", IDs::presetBrowserOuterMargin,
          Rows::slider ({ 0, 40, 1 }), standard.outerMargin },
        { "PB Content Padding", IDs::presetBrowserContentPadding,
          Rows::slider ({ 0, 40, 1 }), standard.contentPadding },
        { "PB Section Gap", IDs::presetBrowserSectionGap,
          Rows::slider ({ 0, 30, 1 }), standard.sectionGap },
        { "PB Column Gap", IDs::presetBrowserColumnGap,
          Rows::slider ({ 0, 30, 1 }), standard.columnGap },
        { "PB Border Thickness", IDs::presetBrowserBorderThickness,
          Rows::slider ({ 0, 8, 0.1 }), standard.borderThickness },
        { "PB Corner Radius", IDs::presetBrowserCornerRadius,
          Rows::slider ({ 0, 30, 0.5 }), standard.cornerRadius },
        { "PB Shadow Radius", IDs::presetBrowserShadowRadius,
          Rows::slider ({ 0, 20, 0.5 }), standard.shadowRadius },
        { "PB Overlay Opacity", IDs::presetBrowserOverlayOpacity,
          Rows::slider ({ 0, 1, 0.01 }), standard.overlayOpacity },
        { "PB Shadow Opacity", IDs::presetBrowserShadowOpacity,
          Rows::slider ({ 0, 1, 0.01 }), standard.shadowOpacity },
        { "PB Header Height", IDs::presetBrowserHeaderHeight,
          Rows::slider ({ 20, 120, 1 }), standard.headerHeight },
        { "PB Search Height", IDs::presetBrowserSearchHeight,
          Rows::slider ({ 20, 60, 1 }), standard.searchHeight },
        { "PB Button Height", IDs::presetBrowserButtonHeight,
          Rows::slider ({ 20, 60, 1 }), standard.buttonHeight },
        { "PB Metadata Editor Height", IDs::presetBrowserMetadataEditorHeight,
          Rows::slider ({ 20, 60, 1 }), standard.metadataEditorHeight },
        { "PB Metadata Label Height", IDs::presetBrowserMetadataLabelHeight,
          Rows::slider ({ 16, 40, 1 }), standard.metadataLabelHeight },
        { "PB Title Font", IDs::presetBrowserTitleFontSize,
          Rows::slider ({ 10, 36, 1 }), standard.titleFontSize },
        { "PB Section Label Font", IDs::presetBrowserSectionLabelFontSize,
          Rows::slider ({ 8, 24, 1 }), standard.sectionLabelFontSize },
        { "PB List Font", IDs::presetBrowserListFontSize,
          Rows::slider ({ 8, 24, 1 }), standard.listFontSize },
        { "PB Metadata Font", IDs::presetBrowserMetadataFontSize,
          Rows::slider ({ 8, 24, 1 }), standard.metadataFontSize },
        { "PB Button Font", IDs::presetBrowserButtonFontSize,
          Rows::slider ({ 8, 24, 1 }), standard.buttonFontSize },
        { "PB Category Row Height", IDs::presetBrowserCategoryRowHeight,
          Rows::slider ({ 18, 60, 1 }), standard.categoryRowHeight },
        { "PB Folder Row Height", IDs::presetBrowserFolderRowHeight,
          Rows::slider ({ 18, 60, 1 }), standard.folderRowHeight },
        { "PB Tag Row Height", IDs::presetBrowserTagRowHeight,
          Rows::slider ({ 18, 60, 1 }), standard.tagRowHeight },
        { "PB Preset Row Height", IDs::presetBrowserPresetRowHeight,
          Rows::slider ({ 18, 60, 1 }), standard.presetRowHeight },
        { "PB Category Width", IDs::presetBrowserCategoryColumnFlex,
          Rows::slider ({ 0.2, 4, 0.1 }), standard.categoryColumnFlex },
        { "PB Folder Width", IDs::presetBrowserFolderColumnFlex,
          Rows::slider ({ 0.2, 4, 0.1 }), standard.folderColumnFlex },
        { "PB Tag Width", IDs::presetBrowserTagColumnFlex,
          Rows::slider ({ 0.2, 4, 0.1 }), standard.tagColumnFlex },
        { "PB Preset Width", IDs::presetBrowserPresetColumnFlex,
          Rows::slider ({ 0.2, 6, 0.1 }), standard.presetColumnFlex },
        { "PB Show Close Button", IDs::presetBrowserShowCloseButton,
          Rows::toggle ("Enabled"), standard.showCloseButton },
        { "PB Show Search", IDs::presetBrowserShowSearchBox,
          Rows::toggle ("Enabled"), standard.showSearchBox },
        { "PB Show Categories", IDs::presetBrowserShowCategoryColumn,
          Rows::toggle ("Enabled"), standard.showCategoryColumn },
        { "PB Show Folders", IDs::presetBrowserShowFolderColumn,
          Rows::toggle ("Enabled"), standard.showFolderColumn },
        { "PB Show Tags", IDs::presetBrowserShowTagColumn,
          Rows::toggle ("Enabled"), standard.showTagColumn },
        { "PB Show Metadata Editor", IDs::presetBrowserShowMetadataEditor,
          Rows::toggle ("Enabled"), standard.showMetadataEditor },
        { "PB Show New Preset Button", IDs::presetBrowserShowNewPresetButton,
          Rows::toggle ("Enabled"), standard.showNewPresetButton },
        { "PB Show New Category Button", IDs::presetBrowserShowNewCategoryButton,
          Rows::toggle ("Enabled"), standard.showNewCategoryButton },
        { "PB Show New Folder Button", IDs::presetBrowserShowNewFolderButton,
          Rows::toggle ("Enabled"), standard.showNewFolderButton },
        { "PB Show Clear Tag Button", IDs::presetBrowserShowClearTagButton,
          Rows::toggle ("Enabled"), standard.showClearTagButton },
        { "PB Show Save Metadata Button", IDs::presetBrowserShowSaveMetadataButton,
          Rows::toggle ("Enabled"), standard.showSaveMetadataButton }
    });
}
