#include "plugin/interface/UserPresets.h"

#include "model/IDs.h"
#include "plugin/BundleFiles.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"

juce::Array<juce::File> findUserPresetFiles()
{
    const auto folder = FileUtil::getUserFXPresetsFolder (getExportCompanyName(), getExportPluginName());
    auto files = folder.findChildFiles (juce::File::findFiles, true, "*.fxpreset", juce::File::FollowSymlinks::noCycles);
    files.sort();
    return files;
}

static bool isPreset (const juce::ValueTree& tree)
{
    const auto type = tree.getType().toString();
    return type.equalsIgnoreCase ("PRESET") || type.equalsIgnoreCase ("FX_PRESET");
}

PresetDisplayMetadata PresetDisplayMetadata::read (const juce::File& file)
{
    const auto root = loadValueTree (file);
    const auto child = std::find_if (root.begin(), root.end(), isPreset);
    const auto preset = isPreset (root) || child == root.end() ? root : *child;

    return { preset.getProperty (IDs::presetName, file.getFileNameWithoutExtension()).toString().trim(),
             preset[IDs::presetFavorite], juce::jlimit (0, 5, (int) preset[IDs::presetRating]) };
}

juce::String PresetDisplayMetadata::getText() const
{
    return (favorite ? "* " : "") + (name.isNotEmpty() ? name : juce::String ("Preset")) + (rating > 0 ? " (" + juce::String (rating) + "/5)" : juce::String());
}
