#include "library/browsers/presets/PresetManager.h"

#include "services/RUndoManager.h"

PresetManager::PresetManager (InstrumentParameters& instrumentToShow) : instrument (instrumentToShow)
{
    title.setFont (title.getFont().boldened());
    loadPresetList();

    presetList.onChange = [this] { instrument.selectPreset (presetList.getSelectedItemIndex()); };
    addButton.onClick = [this] { confirmAddPreset(); };
    removeButton.onClick = [this] { confirmRemovePreset(); };
    moveDownButton.onClick = [this] { moveCurrentPreset (&InstrumentParameters::movePresetDown); };
    moveUpButton.onClick = [this] { moveCurrentPreset (&InstrumentParameters::movePresetUp); };

    for (auto* child : std::initializer_list<Component*> { &title, &presetList, &addButton, &removeButton, &moveUpButton, &moveDownButton })
        addAndMakeVisible (child);

    instrument.addListener (this);
}

PresetManager::~PresetManager()
{
    instrument.removeListener (this);
}

void PresetManager::resized()
{
    auto area = getLocalBounds();
    title.setBounds (area.removeFromTop (getHeight() / 3));
    presetList.setBounds (area.removeFromTop (getHeight() / 3));

    for (auto* button : { &addButton, &removeButton, &moveDownButton, &moveUpButton })
        button->setBounds (area.removeFromLeft (getWidth() / 4).reduced (2));
}

//==============================================================================
void PresetManager::loadPresetList()
{
    presetList.clear (juce::dontSendNotification);
    int id = 0;

    for (const auto& name : instrument.getPresetNames()) // into the menu: the box compares each id with all others in Debug builds
        presetList.getRootMenu()->addItem (++id, name.isEmpty() ? " " : name);

    presetSelected (instrument.getSelectedPresetIndex());
}

void PresetManager::presetSelected (int index)    { presetList.setSelectedItemIndex (index, juce::dontSendNotification); }

void PresetManager::presetAdded (int index)
{
    if (! RUndoManager::get()->isPerformingUndoRedo()) // selecting is a step of its own
        instrument.selectPreset (index);

    loadPresetList();
}

//==============================================================================
void PresetManager::confirmAddPreset()
{
    alertBox.ask ("Add new preset?", "Enter preset name below", juce::MessageBoxIconType::QuestionIcon, { { {}, "New Preset" } },
                  "Add Preset", [this] (const juce::StringArray& texts) { instrument.addPreset (texts[0]); });
}

void PresetManager::confirmRemovePreset()
{
    const auto* preset = instrument.getCurrentPreset();

    if (instrument.getNumPresets() < 2 || preset == nullptr)
        return;

    alertBox.show ("Remove \"" + preset->getPresetName() + "\" preset?", "Warning: this step cannot be undone",
                   juce::MessageBoxIconType::WarningIcon,
                   { { "Cancel", 0, juce::KeyPress (juce::KeyPress::escapeKey) }, { "Remove Preset", 1 } },
                   [this] (int result)
    {
        if (result == 1)
            instrument.removeCurrentPreset();
    });
}

void PresetManager::moveCurrentPreset (void (InstrumentParameters::*move) (const juce::ValueTree&))
{
    if (const auto* preset = instrument.getCurrentPreset())
        (instrument.*move) (preset->getNode());
}
