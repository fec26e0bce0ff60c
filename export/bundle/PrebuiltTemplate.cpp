#include "export/bundle/PrebuiltTemplate.h"

#include "export/ExportDestination.h"
#include "export/bundle/BundleResources.h"
#include "export/bundle/InfoPlist.h"
#include "export/bundle/PluginInstall.h"

namespace
{

/** The file with the plug-in's code. */
juce::File findModule (const juce::File& bundle, const ExportPlatform& platform)
{
    for (const auto& file : bundle.getChildFile ("Contents").getChildFile (platform.moduleFolder)
                                  .findChildFiles (juce::File::findFiles | juce::File::ignoreHiddenFiles, false))
        if (file.getSize() > 0)
            return file;

    return {};
}

bool renameModule (const juce::File& module, const juce::String& newName)
{
    // Letters in another case may name the same file, which must not be deleted to make room for itself.
    if (! module.getFileName().equalsIgnoreCase (newName) && ! module.getSiblingFile (newName).deleteFile())
        return false;

    return module.moveFileTo (module.getSiblingFile (newName));
}

/** Hosts on Linux look for a module that is named like its bundle. */
bool giveLinuxIdentity (const juce::File& bundle, const ExportPlatform& platform, juce::String& errorText)
{
    if (renameModule (findModule (bundle, platform), bundle.getFileNameWithoutExtension() + ".so"))
        return true;

    errorText = "Could not rename VST3 executable for exported plugin identity.";
    return false;
}

bool giveMacIdentity (const juce::File& bundle, const ExportContext& context, const ExportPlatform& platform, juce::String& errorText)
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
    const auto executable = getExportFileName (context);

    setPlistStringValue (*plist, "CFBundleExecutable", executable);
    setPlistStringValue (*plist, "CFBundleName", context.pluginName);
    setPlistStringValue (*plist, "CFBundleDisplayName", context.pluginName);
    setPlistStringValue (*plist, "CFBundleIdentifier", "com." + makeBundleIdentifierComponent (context.companyName, "Vantrel")
                                                           + "." + makeBundleIdentifierComponent (context.pluginName, "Plugin"));

    if (! plist->writeTo (file))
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
    return job.platform.isLinux() ? giveLinuxIdentity (bundle, job.platform, errorText)
                                  : giveMacIdentity (bundle, job.context, job.platform, errorText);
}

void reportCleaningAndSigning (const ExportJob& job, const juce::File& bundle)
{
    juce::String output;

    if (! stripMacExtendedAttributes (job, bundle, output))
        job.report ("Prebuilt VST3 exported, but extended attribute cleanup failed: " + output);

    if (! adHocSignBundle (job, bundle, output))
        job.report ("Prebuilt VST3 exported, but ad-hoc signing failed: " + output);
}

void install (const ExportJob& job, const juce::File& bundle)
{
    juce::File installed;
    juce::String error;

    if (installBundleToDawFolder (job, bundle, bundle.getFileName(), installed, error))
        job.report ("Prebuilt VST3 auto-installed to DAW folder: " + installed.getFullPathName());
    else
        job.report ("Warning: VST3 created, but auto-install failed: " + error);
}

} // namespace

juce::File findPrebuiltVST3Template (PluginType type, const ExportPlatform& platform)
{
    const auto isEffect = type == PluginType::effect;
    const juce::String bundle (isEffect ? "VantrelFX.vst3" : "Vantrel.vst3");
    const juce::String artefacts (isEffect ? "VantrelExportFX_artefacts" : "VantrelExport_artefacts");
    const auto prebuilt = juce::String ("PrebuiltTemplates/") + platform.getBundleSystem() + "/VST3/" + bundle;
    const auto inApplication = platform.application.getChildFile ("Contents/Resources"), beside = platform.application.getParentDirectory();

    std::vector<juce::File> candidates;
    const auto add = [&] (const juce::File& folder, bool withBuilds)
    {
        candidates.push_back (folder.getChildFile (prebuilt));
        candidates.push_back (folder.getChildFile ("Templates").getChildFile (bundle));

        if (withBuilds)
            for (const auto* build : { "build-prebuilt", "build" })
                for (const auto* artefactFolder : { "Release/VST3", "VST3" })
                    candidates.push_back (folder.getChildFile ("ExportTemplate").getChildFile (build).getChildFile (artefacts).getChildFile (artefactFolder).getChildFile (bundle));
    };

    add (inApplication, true);
    add (beside, false);

    if (platform.sharedFolder != juce::File())
        add (platform.sharedFolder, true);

    const auto found = std::find_if (candidates.begin(), candidates.end(), [&platform] (const auto& candidate) { return findModule (candidate, platform) != juce::File(); });
    return found != candidates.end() ? *found : juce::File();
}

bool exportPrebuiltPlugin (const ExportJob& job, juce::String& errorText)
{
    const auto& context = job.context;
    const auto source = findPrebuiltVST3Template (context.pluginType, job.platform);
    const auto kind = job.platform.getBundleSystem() + juce::String (context.pluginType == PluginType::effect ? " FX " : " instrument ");

    if (source == juce::File())
    {
        errorText = "Prebuilt " + kind + "VST3 template is missing.";
        return false;
    }

    job.report ("Using prebuilt " + kind + "shell: " + source.getFullPathName());
    const auto bundle = context.outputDirectory.getChildFile (getExportFileName (context) + ".vst3");

    if (! removeExistingExportItem (bundle, bundle.getFileName(), errorText))
        return false;

    if (! copyBundle (source, bundle))
    {
        errorText = "Could not copy prebuilt VST3 template to:\n" + bundle.getFullPathName();
        return false;
    }

    if (! giveIdentity (job, bundle, errorText) || ! preparePrebuiltPluginResources (context, bundle, errorText))
        return false;

    reportCleaningAndSigning (job, bundle);

    if (job.shouldStop())
    {
        bundle.deleteRecursively();
        errorText = "Export cancelled";
        return false;
    }

    install (job, bundle);
    job.report ("Prebuilt " + kind + "VST3 created: " + bundle.getFullPathName());
    return true;
}
