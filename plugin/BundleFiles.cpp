#include "plugin/BundleFiles.h"

#include "plugin/identity/BundleFileNames.h"
#include "plugin/identity/PluginIdentity.h"
#include "services/FileUtil.h"
#include "services/TextDecoding.h"

juce::File getBundleResourceDirectory()
{
    // on macOS the framework names the bundle here, elsewhere the binary inside it
    const auto module = juce::File::getSpecialLocation (juce::File::currentApplicationFile);

    for (const auto& folder : { module.getChildFile ("Contents/Resources"),
                                module.getSiblingFile ("Resources"),
                                module.getParentDirectory().getSiblingFile ("Resources") })
        if (folder.isDirectory())
            return folder;

    return {};
}

static juce::String getMetadata (const char* key, const char* standard)
{
    const auto folder = getBundleResourceDirectory();

    if (folder == juce::File())
        return standard;

    const auto text = loadText (folder.getChildFile (BundleFileNames::metadata)).toStdString();
    const auto value = readMetadataValue (text, key);
    return value.empty() ? juce::String (standard) : decodeText (value.data(), value.size());
}

juce::String getExportPluginName()     { return getMetadata ("pluginName", "VantrelFX"); }
juce::String getExportCompanyName()    { return getMetadata ("companyName", "Feldmark"); }

juce::File getPluginExpansionsFolder()
{
    return FileUtil::getPluginAppDataDir (getExportCompanyName(), getExportPluginName()).getChildFile ("Expansions");
}

juce::File getExportPresetRootFolder()    { return FileUtil::getUserFXPresetsFolder (getExportCompanyName(), getExportPluginName()); }
