#include "library/browsers/presets/BrowserColumn.h"

BrowserColumn::BrowserColumn (const juce::String& name, const DialogStyleConfig& styleToFollow, float alpha)
    : ListBox (name), style (styleToFollow), selectionAlpha (alpha)
{
    setModel (this);
    setOutlineThickness (1);
}

void BrowserColumn::show (juce::StringArray newItems, int rowToSelect)
{
    const juce::ScopedValueSetter<bool> setter (isFilling, true);

    items = std::move (newItems);
    updateContent();

    if (juce::isPositiveAndBelow (rowToSelect, items.size()))
        selectRow (rowToSelect, getHeight() == 0); // a list without a size would scroll past it
    else
        deselectAllRows();

    repaint();
}

void BrowserColumn::selectedRowsChanged (int)
{
    if (! isFilling && onSelectionChanged != nullptr)
        onSelectionChanged();
}

void BrowserColumn::paintListBoxItem (int row, juce::Graphics& g, int width, int height, bool isSelected)
{
    if (! juce::isPositiveAndBelow (row, items.size()))
        return;

    if (isSelected)
        g.fillAll (style.selectedItemColor.withAlpha (selectionAlpha));

    g.setColour (isSelected ? style.selectedItemTextColor : style.textColor.withAlpha (0.85f));
    g.setFont (juce::FontOptions (juce::jmax (1.0f, style.listFontSize)));
    g.drawText (items[row], 10, 0, juce::jmax (0, width - 15), height, juce::Justification::centredLeft, true);
}
