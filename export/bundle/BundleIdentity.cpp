#include "export/bundle/BundleIdentity.h"

#include "export/ExportDestination.h"
#include "export/ProductNames.h"
#include "export/bundle/BundleResources.h"
#include "export/bundle/InfoPlist.h"
#include "services/XmlText.h"

namespace
{
    bool renameModule (const juce::File& module, const juce::String& newName)
    {
        // Letters in another case may name the same file, which must not be deleted to make room for itself.
        if (! module.getFileName().equalsIgnoreCase (newName) && ! module.getSiblingFile (newName).deleteFile())
            return false;

        return module.moveFileTo (module.getSiblingFile (newName));
    }

    /** Hosts on Linux and Windows look for a module that is named like its bundle. */
    bool nameModuleLikeBundle (const juce::File& bundle, const juce::String& moduleFolder, const char* extension,
                               juce::String& errorText)
    {
        if (renameModule (findBundleModule (bundle, moduleFolder), bundle.getFileNameWithoutExtension() + extension))
            return true;

        errorText = "Could not rename VST3 executable for exported plugin identity.";
        return false;
    }

    bool giveMacIdentity (const juce::File& bundle, const ExportContext& context, const ExportPlatform& platform,
                          juce::String& errorText)
    {
        const auto file = bundle.getChildFile ("Contents/Info.plist");

        if (! file.existsAsFile())
        {
            errorText = "Prebuilt VST3 template is missing Info.plist.";
            return false;
        }

        const auto plist = juce::parseXML (file);

        if (plist == nullptr)
        {
            errorText = "Could not parse prebuilt VST3 Info.plist.";
            return false;
        }

        const auto oldExecutable = getPlistStringValue (*plist, "CFBundleExecutable");
        const auto executable = getExportFileName (context.pluginName);

        setPlistStringValue (*plist, "CFBundleExecutable", executable);
        setPlistStringValue (*plist, "CFBundleName", context.pluginName);
        setPlistStringValue (*plist, "CFBundleDisplayName", context.pluginName);
        setPlistStringValue (*plist, "CFBundleIdentifier", createProductIdentifier (context.pluginName, context.companyName));

        if (! saveXml (*plist, file))
        {
            errorText = "Could not write exported VST3 Info.plist.";
            return false;
        }

        const auto module = bundle.getChildFile ("Contents").getChildFile (platform.moduleFolder).getChildFile (oldExecutable);

        if (module.existsAsFile() && ! renameModule (module, executable))
        {
            errorText = "Could not rename VST3 executable for exported plugin identity.";
            return false;
        }

        return true;
    }

    bool giveIdentity (const ExportJob& job, const juce::File& bundle, juce::String& errorText)
    {
        if (job.platform.isLinux())
            return nameModuleLikeBundle (bundle, job.platform.moduleFolder, ".so", errorText);

        if (job.platform.isWindows && findBundleModule (bundle, windowsModuleFolder) != juce::File())
            return nameModuleLikeBundle (bundle, windowsModuleFolder, ".vst3", errorText);

        return giveMacIdentity (bundle, job.context, job.platform, errorText);
    }
}

juce::File findBundleModule (const juce::File& bundle, const juce::String& moduleFolder)
{
    for (const auto& file : bundle.getChildFile ("Contents").getChildFile (moduleFolder)
                                  .findChildFiles (juce::File::findFiles | juce::File::ignoreHiddenFiles, false))
        if (file.getSize() > 0)
            return file;

    return {};
}

bool makeBundleTheProjects (const ExportJob& job, const juce::File& bundle, juce::String& errorText)
{
    return giveIdentity (job, bundle, errorText) && writeProjectIntoBundle (job, bundle, errorText);
}
