#pragma once

#include "model/instrument/InstrumentParameters.h"
#include "widgets/dialogs/AlertBox.h"

/** The preset bar: selects, adds, removes and moves the instrument's presets.

    It hands every action to the model and shows only what the model reports, so any number of bars stay in step.
*/
class PresetManager final : public juce::Component,
                            private InstrumentParameters::Listener
{
public:
    explicit PresetManager (InstrumentParameters&);
    ~PresetManager() override;

    void resized() override;

private:
    void loadPresetList();
    void confirmAddPreset();
    void confirmRemovePreset();
    void moveCurrentPreset (void (InstrumentParameters::*move) (const juce::ValueTree&));

    void newInstrumentLoaded() override    { loadPresetList(); }
    void presetNameChanged() override      { loadPresetList(); }
    void presetRemoved (int) override      { loadPresetList(); }
    void presetOrderChanged() override     { loadPresetList(); }
    void presetSelected (int index) override;
    void presetAdded (int index) override;

    InstrumentParameters& instrument;

    juce::Label title { {}, "Preset Manager" };
    juce::ComboBox presetList;
    juce::TextButton addButton { "Add Preset" }, removeButton { "Remove Preset" },
                     moveDownButton { "Move Down" }, moveUpButton { "Move Up" };
    AlertBox alertBox;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (PresetManager)
};
