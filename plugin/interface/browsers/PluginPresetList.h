#pragma once

#include "library/expansions/Expansion.h"

/** The presets of one pack, a row for each file. */
class PluginPresetList final : public juce::Component
{
public:
    /** Reads the names now, and selects the first. Null shows none. */
    void setExpansion (const Expansion*);

    void setSelectedRow (int);
    int getSelectedRow() const noexcept    { return selectedRow; }

    std::function<void (int row)> onPresetClicked;

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override;

private:
    std::optional<juce::StringArray> names;
    int selectedRow = 0;
};
