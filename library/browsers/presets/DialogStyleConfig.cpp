#include "library/browsers/presets/DialogStyleConfig.h"

void DialogStyleConfig::loadFromState (const juce::ValueTree& state, const juce::String& prefix)
{
    const auto load = [&]<typename Type> (const char* key, Type& field)
    {
        const auto* stored = state.getPropertyPointer (prefix + key);

        if (stored == nullptr)
            return;

        if constexpr (std::is_same_v<Type, juce::Colour>)
            field = juce::Colour::fromString (stored->toString());
        else
            field = (Type) *stored;
    };

    load ("BackgroundColorStart",    backgroundColorStart);
    load ("BackgroundColorEnd",      backgroundColorEnd);
    load ("HeaderColorStart",        headerColorStart);
    load ("HeaderColorEnd",          headerColorEnd);
    load ("BorderColor",             borderColor);
    load ("TitleTextColor",          titleTextColor);
    load ("TextColor",               textColor);
    load ("ButtonColorNormal",       buttonColorNormal);
    load ("ButtonTextColor",         buttonTextColor);
    load ("InputBackgroundColor",    inputBackgroundColor);
    load ("InputBorderColor",        inputBorderColor);
    load ("SelectedItemColor",       selectedItemColor);
    load ("SelectedItemTextColor",   selectedItemTextColor);
    load ("OverlayColor",            overlayColor);
    load ("ShadowColor",             shadowColor);

    load ("BorderThickness",         borderThickness);
    load ("CornerRadius",            cornerRadius);
    load ("ShadowRadius",            shadowRadius);
    load ("OverlayOpacity",          overlayOpacity);
    load ("ShadowOpacity",           shadowOpacity);
    load ("TitleFontSize",           titleFontSize);
    load ("SectionLabelFontSize",    sectionLabelFontSize);
    load ("ListFontSize",            listFontSize);
    load ("MetadataFontSize",        metadataFontSize);
    load ("ButtonFontSize",          buttonFontSize);

    load ("DialogWidthPadding",      dialogWidthPadding);
    load ("DialogHeightPadding",     dialogHeightPadding);
    load ("OuterMargin",             outerMargin);
    load ("ContentPadding",          contentPadding);
    load ("SectionGap",              sectionGap);
    load ("ColumnGap",               columnGap);
    load ("HeaderHeight",            headerHeight);
    load ("SearchHeight",            searchHeight);
    load ("ButtonHeight",            buttonHeight);
    load ("MetadataEditorHeight",    metadataEditorHeight);
    load ("MetadataLabelHeight",     metadataLabelHeight);
    load ("CategoryRowHeight",       categoryRowHeight);
    load ("FolderRowHeight",         folderRowHeight);
    load ("TagRowHeight",            tagRowHeight);
    load ("PresetRowHeight",         presetRowHeight);

    load ("CategoryColumnFlex",      categoryColumnFlex);
    load ("FolderColumnFlex",        folderColumnFlex);
    load ("TagColumnFlex",           tagColumnFlex);
    load ("PresetColumnFlex",        presetColumnFlex);

    load ("ShowCloseButton",         showCloseButton);
    load ("ShowSearchBox",           showSearchBox);
    load ("ShowCategoryColumn",      showCategoryColumn);
    load ("ShowFolderColumn",        showFolderColumn);
    load ("ShowTagColumn",           showTagColumn);
    load ("ShowMetadataEditor",      showMetadataEditor);
    load ("ShowNewPresetButton",     showNewPresetButton);
    load ("ShowNewCategoryButton",   showNewCategoryButton);
    load ("ShowNewFolderButton",     showNewFolderButton);
    load ("ShowClearTagButton",      showClearTagButton);
    load ("ShowSaveMetadataButton",  showSaveMetadataButton);
}
