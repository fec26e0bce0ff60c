#pragma once

#include "library/browsers/presets/DialogStyleConfig.h"

#include <juce_gui_basics/juce_gui_basics.h>

/** One of the preset browser's lists of texts. It reports only what the user does. */
class BrowserColumn final : public juce::ListBox,
                            private juce::ListBoxModel
{
public:
    BrowserColumn (const juce::String& name, const DialogStyleConfig& styleToFollow, float selectionAlpha = 0.3f);

    /** A row that isn't there selects none. */
    void show (juce::StringArray newItems, int rowToSelect);

    const juce::StringArray& getItems() const noexcept    { return items; }

    /** Empty when no row is selected. */
    juce::String getSelectedItem() const    { return items[getSelectedRow()]; }

    std::function<void()> onSelectionChanged;
    std::function<void (int row)> onDoubleClick;

private:
    int getNumRows() override    { return items.size(); }
    juce::String getNameForRow (int row) override    { return items[row]; }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool isSelected) override;
    void selectedRowsChanged (int) override;

    void listBoxItemDoubleClicked (int row, const juce::MouseEvent&) override
    {
        juce::NullCheckedInvocation::invoke (onDoubleClick, row);
    }

    const DialogStyleConfig& style;
    const float selectionAlpha;
    juce::StringArray items;
    bool isFilling = false;
};
