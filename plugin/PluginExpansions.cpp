#include "model/IDs.h"
#include "model/interface/ControlKinds.h"
#include "plugin/PluginProcessor.h"
#include "services/FileUtil.h"

/** A skin's paths are those of the machine that it was made on. */
static void pointPicturesTo (const juce::File& folder, juce::ValueTree node)
{
    for (const auto& property : getAllImageProperties())
        if (const auto name = FileUtil::getFileName (node[property.path].toString()); name.isNotEmpty())
            if (const auto file = folder.getChildFile (FileUtil::safePathPart (name)); file.existsAsFile())
                node.setProperty (property.path, file.getFullPathName(), nullptr);

    for (const auto& child : node)
        pointPicturesTo (folder, child);
}

void ExportedPluginProcessor::loadExpansion (int index)
{
    takeExpansion (index);
    const auto* expansion = expansionManager.getExpansion (index);

    if (expansion == nullptr)
        return;

    const auto numFiles = expansion->getPresetFiles().size();

    for (int i = 0; i < numFiles && ! loadExpansionPreset (i); ++i) {} // past files that can't be read

    sendChangeMessage(); // also for a pack without presets
    markSessionChanged();
}

/** The sound stays as it is. */
void ExportedPluginProcessor::takeExpansion (int index)
{
    currentExpansionIndex = index;
    const auto* expansion = expansionManager.getExpansion (index);

    {
        const juce::ScopedLock noHostReads (sessionLock);
        expansionFolderName = expansion != nullptr ? expansion->folder.getFileName() : juce::String();
    }

    if (expansion == nullptr)
        return;

    expansionManager.selectExpansion (index); // tells its listeners
    const auto presets = expansion->loadAllPresets();

    if (! presets.empty())
        replaceEmbeddedPresets (presets);

    if (const auto skin = expansion->loadGUISkin(); skin.isValid())
    {
        const auto pictures = expansion->folder.getChildFile ("GUI/Images");
        pointPicturesTo (pictures, skin);
        guiStateTree = skin;
        images.load (guiStateTree, pictures);
    }
}

void ExportedPluginProcessor::replaceEmbeddedPresets (const std::vector<juce::ValueTree>& presets)
{
    if (! instrumentStateTree.isValid())
        instrumentStateTree = juce::ValueTree (IDs::INSTRUMENT);

    for (int i = instrumentStateTree.getNumChildren(); --i >= 0;)
        if (const auto type = instrumentStateTree.getChild (i).getType().toString(); type.equalsIgnoreCase ("PRESET") || type.equalsIgnoreCase ("FX_PRESET"))
            instrumentStateTree.removeChild (i, nullptr);

    auto list = instrumentStateTree.getChildWithName (IDs::PRESETS);

    if (list.isValid())
        list.removeAllChildren (nullptr);
    else
        list = instrumentStateTree;

    for (const auto& preset : presets)
        list.appendChild (preset.createCopy(), nullptr);
}

bool ExportedPluginProcessor::loadExpansionPreset (int index)
{
    const auto* expansion = expansionManager.getExpansion (currentExpansionIndex);

    if (expansion == nullptr)
        return false;

    const auto files = expansion->getPresetFiles();
    return juce::isPositiveAndBelow (index, files.size())
        && applyPresetTree (expansion->loadPreset (files[index]), -1, "EXPANSION", currentExpansionIndex, index, files[index]);
}
