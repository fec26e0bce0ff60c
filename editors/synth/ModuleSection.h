#pragma once

#include "editors/synth/FoldButton.h"

/** An oscillator, LFO or arpeggiator in the layer column: a header that folds, "X", and its rows. */
class ModuleSection final : public juce::Component
{
public:
    /** The index counts all modules of the layer, from 0. */
    ModuleSection (const juce::ValueTree& moduleNode, int index);

    std::function<void()> onFolded;
    std::function<void (const juce::String& moduleId)> onDelete;
    std::function<void (const juce::String& parameterID, const juce::String& moduleId)> onRowPressed;

    int getPreferredHeight() const    { return header.isExpanded() ? 36 + panel.getTotalContentHeight() : 26; }

    void resized() override;

private:
    FoldButton header;
    juce::TextButton deleteButton { "X", "Delete this module" };
    juce::PropertyPanel panel;
};
