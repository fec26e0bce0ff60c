#include "model/IDs.h"
#include "plugin/BundleFiles.h"
#include "plugin/PluginProcessor.h"
#include "services/FileUtil.h"
#include "services/TraceFiles.h"
#include "services/TreeFiles.h"

// Presets: those in the bundle ("SYSTEM"), the user's files ("USER") and those of an expansion ("EXPANSION").

namespace
{

bool isPreset (const juce::ValueTree& tree)
{
    const auto type = tree.getType().toString();
    return type.equalsIgnoreCase ("PRESET") || type.equalsIgnoreCase ("FX_PRESET");
}

bool hasType (const juce::ValueTree& tree, const juce::Identifier& type)    { return tree.getType().toString().equalsIgnoreCase (type.toString()); }

juce::ValueTree getPresetList (const juce::ValueTree& instrument)
{
    const auto list = instrument.getChildWithName (IDs::PRESETS);
    return list.isValid() ? list : instrument.getChildWithName (IDs::Presets);
}

juce::ValueTree getPresetChild (const juce::ValueTree& parent, int index)
{
    for (const auto& child : parent)
        if (isPreset (child) && index-- == 0)
            return child;

    return {};
}

void setOrRemove (juce::ValueTree tree, const juce::Identifier& property, bool isThere, const juce::var& value)
{
    if (isThere)
        tree.setProperty (property, value, nullptr);
    else
        tree.removeProperty (property, nullptr);
}

juce::File getUserPresetFolder()    { return FileUtil::getUserFXPresetsFolder (getExportCompanyName(), getExportPluginName()); }

/** Where the preset belongs by its name, category and folder. When another preset has that file already, this one gets a
    number behind its name: "Bright 2". */
juce::File chooseFile (juce::ValueTree preset, const juce::String& standardName, const juce::File& oldFile)
{
    const auto text = [&] (const juce::Identifier& property, const juce::String& standard)
    {
        const auto value = preset[property].toString().trim();
        return value.isNotEmpty() ? value : standard;
    };

    const auto folder = getUserPresetFolder().getChildFile (FileUtil::safePathPart (text (IDs::presetCategory, "USER")))
                                             .getChildFile (FileUtil::safePathPart (text (IDs::presetFolder, "General")));
    folder.createDirectory();

    const auto name = text (IDs::presetName, standardName);

    for (int number = 1;; ++number)
    {
        const auto numbered = name + (number > 1 ? " " + juce::String (number) : juce::String());
        const auto fileName = FileUtil::safePathPart (numbered.replaceCharacters ("\\/:*?\"<>|", "_________"));
        const auto file = folder.getChildFile (fileName + ".fxpreset");

        if (file.exists() && file != oldFile)
            continue;

        preset.setProperty (IDs::presetName, numbered, nullptr);
        preset.setProperty (IDs::presetSourceFile, file.getFullPathName(), nullptr);
        return file;
    }
}

void makeUserPreset (juce::ValueTree preset)
{
    preset.setProperty (IDs::presetSource, "USER", nullptr);
    preset.removeProperty (IDs::presetExpansionIndex, nullptr);
    preset.removeProperty (IDs::presetExpansionPresetIndex, nullptr);
}

} // namespace

//==============================================================================
juce::ValueTree ExportedPluginProcessor::getEmbeddedPresetTree (int index) const
{
    if (const auto list = getPresetList (instrumentStateTree); index < 0 || index < list.getNumChildren())
        return list.getChild (index);

    return getPresetChild (instrumentStateTree, index);
}

juce::ValueTree ExportedPluginProcessor::resolvePresetPayload (const juce::ValueTree& tree) const
{
    if (hasType (tree, IDs::VANTREL_STATE))
    {
        const auto instrument = tree.getChildWithName (IDs::INSTRUMENT);
        return instrument.isValid() ? resolvePresetPayload (instrument) : tree;
    }

    if (! hasType (tree, IDs::INSTRUMENT))
        return tree;

    const auto list = getPresetList (tree);
    const auto preset = list.getNumChildren() > 0 ? list.getChild (0) : getPresetChild (tree, 0);
    return preset.isValid() ? preset : tree;
}

juce::ValueTree ExportedPluginProcessor::getCurrentPresetState() const    { return currentPresetState; }

//==============================================================================
void ExportedPluginProcessor::selectEmbeddedPreset (int index)
{
    if (const auto preset = getEmbeddedPresetTree (index); preset.isValid())
        applyPresetTree (preset, index, "SYSTEM", -1, -1, {});
}

void ExportedPluginProcessor::loadPreset (const juce::File& file)
{
    if (const auto preset = loadValueTree (file); preset.isValid())
        applyPresetTree (preset, -1, "USER", -1, -1, file);
}

bool ExportedPluginProcessor::applyPresetTree (const juce::ValueTree& tree, int embeddedIndex, const juce::String& source,
                                               int expansionIndex, int expansionPresetIndex, const juce::File& sourceFile)
{
    auto preset = resolvePresetPayload (tree).createCopy();

    if (! preset.isValid())
        return false;

    sound->adapt (preset);

    if (source.isNotEmpty())
        preset.setProperty (IDs::presetSource, source, nullptr);

    setOrRemove (preset, IDs::presetExpansionIndex, expansionIndex >= 0, expansionIndex);
    setOrRemove (preset, IDs::presetExpansionPresetIndex, expansionPresetIndex >= 0, expansionPresetIndex);
    setOrRemove (preset, IDs::presetSourceFile, sourceFile.existsAsFile(), sourceFile.getFullPathName());

    makeCurrent (preset, embeddedIndex);
    appendProcessorLog ("loadSamplesForPreset called for preset: " + preset.getProperty (IDs::presetName, "unnamed").toString());
    return true;
}

void ExportedPluginProcessor::makeCurrent (const juce::ValueTree& preset, int embeddedIndex)
{
    const juce::ScopedLock noHostReads (sessionLock);
    openedSession = {}; // one that still waits is the older choice
    sound->load (preset);
    takeAsCurrent (preset, embeddedIndex);
    markSessionChanged();
}

/** Of a preset that sounds already. */
void ExportedPluginProcessor::takeAsCurrent (const juce::ValueTree& preset, int embeddedIndex)
{
    const juce::ScopedLock noHostReads (sessionLock);
    currentEmbeddedPresetIndex = embeddedIndex;
    currentPresetState = preset;
    ++stateRevision;
    ++valueRevision;
    sendChangeMessage();
}

//==============================================================================
bool ExportedPluginProcessor::saveUserPreset (const juce::String& name, const juce::String& category,
                                              const juce::String& folder, const juce::String& tags)
{
    auto preset = currentPresetState.createCopy();
    makeUserPreset (preset);

    const auto orStandard = [] (const juce::String& text, const juce::String& standard) { return text.trim().isNotEmpty() ? text.trim() : standard; };
    preset.setProperty (IDs::presetName, orStandard (name, "New Preset"), nullptr);
    preset.setProperty (IDs::presetCategory, orStandard (category, "USER"), nullptr);
    preset.setProperty (IDs::presetFolder, orStandard (folder, "General"), nullptr);
    preset.setProperty (IDs::presetTags, tags.trim(), nullptr);

    if (! preset.hasProperty (IDs::presetFavorite))
        preset.setProperty (IDs::presetFavorite, false, nullptr);

    if (! preset.hasProperty (IDs::presetRating))
        preset.setProperty (IDs::presetRating, 0, nullptr);

    const auto file = chooseFile (preset, "New Preset", {});
    return saveValueTree (preset, file);
}

bool ExportedPluginProcessor::saveCurrentPresetChanges (const juce::String& name, const juce::String& category, const juce::String& folder,
                                                        const juce::String& tags, bool favorite, int rating)
{
    auto preset = currentPresetState.createCopy();

    const auto setUnlessEmpty = [&] (const juce::Identifier& property, const juce::String& text)
    {
        if (text.trim().isNotEmpty())
            preset.setProperty (property, text.trim(), nullptr);
    };

    setUnlessEmpty (IDs::presetName, name);
    setUnlessEmpty (IDs::presetCategory, category);
    setUnlessEmpty (IDs::presetFolder, folder);
    preset.setProperty (IDs::presetTags, tags.trim(), nullptr);
    preset.setProperty (IDs::presetFavorite, favorite, nullptr);
    preset.setProperty (IDs::presetRating, juce::jlimit (0, 5, rating), nullptr);

    const auto saveAsNew = [&]
    {
        return saveUserPreset (preset[IDs::presetName].toString(), preset[IDs::presetCategory].toString(), preset[IDs::presetFolder].toString(), tags);
    };

    const auto oldFile = FileUtil::getFile (preset[IDs::presetSourceFile].toString());

    if (! oldFile.existsAsFile())
        return saveAsNew();

    makeUserPreset (preset);
    const auto file = chooseFile (preset, "Preset", oldFile);

    if (! saveValueTree (preset, file))
        return saveAsNew();

    // an expansion's own preset stays in its pack
    if (file != oldFile && oldFile.isAChildOf (getUserPresetFolder()) && ! oldFile.moveToTrash())
        oldFile.deleteFile();

    takeAsCurrent (preset, currentEmbeddedPresetIndex);
    markSessionChanged();
    return true;
}
