#include "projects/ProjectTree.h"

#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"
#include "model/instrument/PresetReplacement.h"
#include "model/links/ModuleLink.h"
#include "services/RUndoManager.h"

ProjectKind getProjectKind (const juce::ValueTree& root)
{
    if (root.hasType (IDs::STATE))
        return ProjectKind::old;

    if (! root.hasType (IDs::VANTREL_STATE))
        return ProjectKind::none;

    return (bool) root.getProperty (IDs::projectIsPublic, true) ? ProjectKind::current : ProjectKind::locked;
}

static void replaceNode (juce::ValueTree live, const juce::ValueTree& loaded, const juce::Identifier& type)
{
    // a project without this node is one where it is empty
    const auto source = loaded.isValid() ? loaded : juce::ValueTree (type);

    auto node = live.getChildWithName (type);

    if (! node.isValid())
        return live.appendChild (source.createCopy(), nullptr);

    node.copyPropertiesFrom (source, nullptr);
    std::optional<PresetReplacement> replacement;

    if (type == IDs::INSTRUMENT)
        replacement.emplace (node);

    node.removeAllChildren (nullptr);

    for (const auto& child : source)
        node.appendChild (child.createCopy(), nullptr);
}

void replaceProjectContent (juce::ValueTree live, const juce::ValueTree& loaded)
{
    jassert (live != loaded);
    const auto isKept = [] (const juce::ValueTree& child) { return child.hasType (IDs::INSTRUMENT) || child.hasType (IDs::GUI); };

    live.copyPropertiesFrom (loaded, nullptr);

    for (int i = live.getNumChildren(); --i >= 0;)
        if (! isKept (live.getChild (i)))
            live.removeChild (i, nullptr);

    for (const auto& type : { IDs::INSTRUMENT, IDs::GUI })
        replaceNode (live, loaded.getChildWithName (type), type);

    for (const auto& child : loaded)
        if (! isKept (child))
            live.appendChild (child.createCopy(), nullptr);

    addSlotsToLinks (live);

    // a selection of none would open a silent project
    auto instrument = live.getChildWithName (IDs::INSTRUMENT);
    const auto numPresets = (int) std::count_if (instrument.begin(), instrument.end(),
                                                 [] (const auto& child) { return child.hasType (IDs::PRESET); });
    const int selected = loaded.getChildWithName (IDs::INSTRUMENT)[IDs::selectedPresetIndex];
    instrument.setProperty (IDs::selectedPresetIndex, juce::isPositiveAndBelow (selected, numPresets) ? selected : 0, nullptr);

    RUndoManager::get()->clearUndoHistory(); // its steps belong to the project that is gone
}

bool replaceWithTemplate (juce::ValueTree live, const juce::ValueTree& loadedTemplate)
{
    if (getProjectKind (loadedTemplate) == ProjectKind::current)
    {
        replaceProjectContent (live, loadedTemplate);
        return true;
    }

    if (! loadedTemplate.hasType (IDs::GUI))
        return false;

    replaceNode (live, loadedTemplate, IDs::GUI);
    addSlotsToLinks (live);
    RUndoManager::get()->clearUndoHistory();
    return true;
}

void addDefaultPresetIfMissing (juce::ValueTree project)
{
    auto instrument = project.getOrCreateChildWithName (IDs::INSTRUMENT, nullptr);

    if (instrument.getChildWithName (IDs::PRESET).isValid())
        return;

    auto preset = createPresetState ("Default Preset");
    preset.appendChild (createLayerState (0, "Default Layer"), nullptr);
    instrument.appendChild (preset, nullptr);
    instrument.setProperty (IDs::selectedPresetIndex, 0, nullptr);
}

bool templateNeedsPresetDefaults (const juce::ValueTree& loadedTemplate)
{
    return (int) loadedTemplate[IDs::professionalTemplateVersion] > 0
        && ! loadedTemplate.getChildWithName (IDs::INSTRUMENT).getChildWithName (IDs::PRESET).isValid();
}
