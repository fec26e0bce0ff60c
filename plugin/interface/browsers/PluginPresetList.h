#pragma once

#include "library/expansions/Expansion.h"

/** The presets of one pack, a row for each file. */
class PluginPresetList final : public juce::Component,
                               private juce::ListBoxModel
{
public:
    PluginPresetList();

    /** Reads the names now, and selects none. Null shows none. */
    void setExpansion (const Expansion*);

    void setSelectedRow (int row)            { list.selectRow (row); }
    int getSelectedRow() const               { return list.getSelectedRow(); }

    std::function<void (int row)> onPresetClicked;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    int getNumRows() override    { return names.has_value() ? names->size() : 0; }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool isSelected) override;
    void listBoxItemClicked (int row, const juce::MouseEvent&) override    { juce::NullCheckedInvocation::invoke (onPresetClicked, row); }

    std::optional<juce::StringArray> names;
    juce::ListBox list { {}, this };
};
