#pragma once

#include "library/expansions/Expansion.h"

class InstrumentParameters;

/** Asks which of the project's presets go into a pack, and whether its interface does. It doesn't close itself. */
class AddPresetsDialog final : public juce::Component
{
public:
    AddPresetsDialog (const Expansion*, InstrumentParameters&);

    std::function<void (const juce::Array<int>& presetIndices, bool includeSkin)> onAddPresets;
    std::function<void()> onClose;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void add (bool allPresets);

    InstrumentParameters& instrument;
    juce::Label title;
    juce::Component listContainer;
    juce::OwnedArray<juce::ToggleButton> presetBoxes;
    juce::Viewport viewport;
    juce::TextButton addSelectedButton { "Add Selected" }, addAllButton { "Add All Presets" }, closeButton { "Close" };
    juce::ToggleButton skinBox { "Include current GUI skin" };
};
