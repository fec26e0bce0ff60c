#include "designer/tools/assets/GuiAssetsBrowser.h"

#include "services/FileUtil.h"

static void ensureFoldersExist()
{
    for (const auto* path : { "Images/UI/Knobs", "Images/UI/Buttons", "Images/Backgrounds", "Text", "User" })
        FileUtil::getGuiAssetsFolder().getChildFile (path).createDirectory();
}

GuiAssetsBrowser::GuiAssetsBrowser() : imagesPage (getDefaultImagesRoot(), FileUtil::getBackgroundsFile())
{
    ensureFoldersExist();

    tabs.addTab ("Components", {}, &componentsPage, false);
    tabs.addTab ("Images", {}, &imagesPage, false);
    tabs.addTab ("Fonts", {}, &fontsPage, false);
    addAndMakeVisible (tabs);
    setOpaque (true);

    ThemeManager::getInstance().addListener (this);
    themeChanged();
}

GuiAssetsBrowser::~GuiAssetsBrowser()    { ThemeManager::getInstance().removeListener (this); }

juce::File GuiAssetsBrowser::getDefaultImagesRoot()
{
    const auto assets = FileUtil::getAssetsFile().isDirectory() ? FileUtil::getAssetsFile() : FileUtil::getGuiAssetsFolder();
    const auto images = assets.getChildFile ("Images");
    const juce::RangedDirectoryIterator files (images, false);

    return files != juce::RangedDirectoryIterator() ? images : assets;
}

void GuiAssetsBrowser::themeChanged()
{
    const auto& theme = ThemeManager::getInstance().getCurrentTheme();

    for (int i = 0; i < tabs.getNumTabs(); ++i)
        tabs.setTabBackgroundColour (i, theme.panel.darker (0.1f));

    tabs.setColour (juce::TabbedComponent::outlineColourId, theme.accent.withAlpha (0.5f));

    auto& bar = tabs.getTabbedButtonBar();
    bar.setColour (juce::TabbedButtonBar::tabOutlineColourId, theme.accent.withAlpha (0.5f));
    bar.setColour (juce::TabbedButtonBar::tabTextColourId, theme.text.withAlpha (0.7f));
    bar.setColour (juce::TabbedButtonBar::frontTextColourId, ThemeManager::getInstance().isDarkMode() ? theme.accent : theme.text);
    repaint();
}

void GuiAssetsBrowser::paint (juce::Graphics& g)
{
    g.fillAll (ThemeManager::getInstance().getCurrentTheme().panel.darker (0.15f));
}
