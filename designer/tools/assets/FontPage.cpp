#include "designer/tools/assets/FontPage.h"

#include "services/JsonText.h"
#include "widgets/themes/ThemeManager.h"

FontPage::FontPage()
{
    searchBox.setTextToShowWhenEmpty ("Search fonts", juce::Colour (0xff666666));
    searchBox.onTextChange = [this] { rebuild(); };
    addAndMakeVisible (searchBox);

    list.setRowHeight (24);
    list.setColour (juce::ListBox::backgroundColourId, {});
    addAndMakeVisible (list);
}

void FontPage::visibilityChanged()
{
    if (isVisible())
        rebuild();
}

void FontPage::rebuild()
{
    const auto wanted = searchBox.getText().trim();
    filteredFonts.clear();

    for (const auto& name : FontLibrary::getLibraryTypefaceNames())
        if (name.containsIgnoreCase (wanted))
            filteredFonts.add (name);

    list.deselectAllRows();
    list.updateContent();
    list.repaint();
}

juce::var FontPage::getDragSourceDescription (const juce::SparseSet<int>& rows)
{
    if (rows.isEmpty() || ! juce::isPositiveAndBelow (rows[0], getNumRows()))
        return {};

    return createObject ({ { "source", "AssetBrowser" }, { "assetKind", "Font" }, { "fontName", filteredFonts[rows[0]] } });
}

void FontPage::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool isSelected)
{
    const auto& theme = ThemeManager::getInstance().getCurrentTheme();

    g.fillAll (isSelected ? theme.accent.withAlpha (0.35f) : theme.panel.withAlpha (0.4f));
    g.setColour (theme.text);
    g.setFont (13.0f);
    g.drawText (filteredFonts[row], 8, 0, width - 16, height, juce::Justification::centredLeft, true);
}

void FontPage::paint (juce::Graphics& g)    { g.fillAll (ThemeManager::getInstance().getCurrentTheme().panel); }

void FontPage::resized()
{
    auto area = getLocalBounds().reduced (4);
    searchBox.setBounds (area.removeFromTop (28));
    list.setBounds (area);
}
