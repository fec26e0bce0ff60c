#pragma once

#include "editors/synth/ModuleSection.h"

/** A layer in the layer column: a header that folds, its buttons, and a section for each of its modules. */
class LayerItem final : public juce::Component
{
public:
    LayerItem (const juce::String& name, const juce::ValueTree& layerNode);

    std::function<void()> onHeightChanged, onDelete;
    std::function<void (const juce::String& moduleType)> onAddModule;
    std::function<void (const juce::String& moduleId)> onDeleteModule;
    std::function<void (const juce::String& parameterID, const juce::String& moduleId)> onRowPressed;

    int getPreferredHeight() const;

    void resized() override;

private:
    void addModuleSection (const juce::ValueTree& moduleNode);

    FoldButton header;
    juce::OwnedArray<juce::TextButton> addButtons;
    juce::TextButton deleteButton { "Delete" };
    juce::OwnedArray<ModuleSection> sections;
};
