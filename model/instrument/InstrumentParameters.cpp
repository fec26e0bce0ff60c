#include "model/instrument/InstrumentParameters.h"

#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"
#include "model/instrument/PresetReplacement.h"
#include "model/instrument/SynthModules.h"
#include "services/RLog.h"
#include "services/RUndoManager.h"

InstrumentParameters::InstrumentParameters (juce::ValueTree instrument)
    : node (std::move (instrument)), presets (IDs::PRESET)
{
    presets.rebuild (node);
    publishCurrentValues();
    node.addListener (this);
}

InstrumentParameters::~InstrumentParameters()
{
    node.removeListener (this);
}

void InstrumentParameters::loadState (juce::ValueTree instrument)
{
    node.removeListener (this);
    cancelPendingUpdate();
    movedPreset = {};

    node = std::move (instrument);
    const auto former = presets.rebuild (node);
    publishCurrentValues();
    node.addListener (this);

    listeners.call (&Listener::newInstrumentLoaded);
}

//==============================================================================
juce::String InstrumentParameters::getInstrumentName() const     { return node[IDs::instrumentName]; }
juce::String InstrumentParameters::getCompanyName() const        { return node[IDs::companyName]; }
juce::String InstrumentParameters::getUniqueCode() const         { return node[IDs::uniqueCode]; }
int InstrumentParameters::getSelectedPresetIndex() const         { return node[IDs::selectedPresetIndex]; }
PresetParameters* InstrumentParameters::getCurrentPreset() const { return presets[getSelectedPresetIndex()]; }

juce::StringArray InstrumentParameters::getPresetNames() const
{
    juce::StringArray names;

    for (const auto* preset : presets.getAll())
        names.add (preset->getPresetName());

    return names;
}

void InstrumentParameters::selectPreset (int index)
{
    RUndoManager::newTransaction ("Select Preset");

    if (presets[index] != nullptr)
        node.setProperty (IDs::selectedPresetIndex, index, RUndoManager::get());
}

//==============================================================================
void InstrumentParameters::addPreset (const juce::String& name)
{
    RLog::log ("Adding preset " + name);

    auto preset = createPresetState (name);
    preset.setProperty (IDs::presetIndex, presets.size(), nullptr);
    preset.appendChild (createLayerState (0, "Default Layer"), nullptr);

    if (const auto* current = getCurrentPreset())
    {
        const auto usesSynthesiser = current->getValues().isOn (Index::synthEnabled) || needsSynthesiser (current->getNode());
        preset.setProperty (IDs::synthEnabled, usesSynthesiser, nullptr);

        if (current->getValues().hybridMode)
            preset.setProperty (IDs::toggleHybridMode, true, nullptr);
    }

    node.appendChild (preset, nullptr);

    RLog::log ("Presets: " + juce::String (presets.size()));
}

void InstrumentParameters::removeCurrentPreset()
{
    const auto removed = getSelectedPresetIndex();
    const auto* preset = getCurrentPreset();

    if (presets.size() < 2 || preset == nullptr)
        return;

    // Numbers and selection first, so that whoever hears of the removal finds them right.
    auto gone = preset->getNode();

    for (int i = removed + 1; i < presets.size(); ++i)
        presets[i]->getPresetState().setProperty (IDs::presetIndex, i - 1, nullptr);

    if (removed == presets.size() - 1)
        node.setProperty (IDs::selectedPresetIndex, removed - 1, nullptr);

    node.removeChild (gone, nullptr);
}

void InstrumentParameters::movePreset (const juce::ValueTree& preset, int distance)
{
    const auto from = presets.indexOf (preset);

    if (from < 0 || presets[from + distance] == nullptr)
        return;

    movedPreset = preset;
    node.moveChild (node.indexOf (preset), node.indexOf (presets[from + distance]->getNode()), nullptr);
}

void InstrumentParameters::movePresetUp (const juce::ValueTree& preset)      { movePreset (preset, -1); }
void InstrumentParameters::movePresetDown (const juce::ValueTree& preset)    { movePreset (preset, 1); }

//==============================================================================
void InstrumentParameters::followPresets()
{
    presets.follow (node,
                    [this] (int index, PresetParameters&)
                    {
                        publishCurrentValues();
                        listeners.call (&Listener::presetRemoved, index);
                    },
                    [this]
                    {
                        triggerAsyncUpdate(); // whoever moved it selects it first; publishing now would sound another preset
                        listeners.call (&Listener::presetOrderChanged);
                    },
                    [this] (int index)
                    {
                        publishCurrentValues();
                        listeners.call (&Listener::presetAdded, index);
                    });
}

void InstrumentParameters::publishCurrentValues()
{
    const auto* preset = getCurrentPreset();
    currentValues.publish (preset != nullptr ? preset->getValuesPtr() : nullptr);
}

void InstrumentParameters::valueTreePropertyChanged (juce::ValueTree& changed, const juce::Identifier& property)
{
    if (node.hasProperty (PresetReplacement::mark))
        return;

    if (changed == node && property == PresetReplacement::mark)
    {
        movedPreset = {};
        const auto former = presets.rebuild (node);
        publishCurrentValues();
        listeners.call (&Listener::newInstrumentLoaded);
    }
    else if (changed == node && property == IDs::selectedPresetIndex)
    {
        movedPreset = {};
        followPresets();
        publishCurrentValues();
        listeners.call (&Listener::presetSelected, getSelectedPresetIndex());

        if (getCurrentPreset() == nullptr && RUndoManager::get()->isPerformingUndoRedo())
            triggerAsyncUpdate();
    }
    else if (property == IDs::presetName && changed.getParent() == node && changed.hasType (IDs::PRESET))
    {
        listeners.call (&Listener::presetNameChanged);
    }
}

void InstrumentParameters::valueTreeChildAdded (juce::ValueTree& parent, juce::ValueTree& child)
{
    if (parent == node && child.hasType (IDs::PRESET) && ! node.hasProperty (PresetReplacement::mark))
        followPresets();
}

void InstrumentParameters::valueTreeChildRemoved (juce::ValueTree& parent, juce::ValueTree& child, int)
{
    valueTreeChildAdded (parent, child);
}

void InstrumentParameters::valueTreeChildOrderChanged (juce::ValueTree& parent, int, int)
{
    if (parent == node)
        triggerAsyncUpdate();
}

void InstrumentParameters::handleAsyncUpdate()
{
    followPresets();

    if (const auto moved = presets.indexOf (std::exchange (movedPreset, {})); moved >= 0)
        selectPreset (moved);

    // Presets are removed for good, so undo can go back to the selection of one that is no longer there.
    if (getCurrentPreset() == nullptr && presets.size() > 0)
        node.setProperty (IDs::selectedPresetIndex, juce::jlimit (0, presets.size() - 1, getSelectedPresetIndex()), nullptr);

    if (! isUpdatePending())
        publishCurrentValues();
}
