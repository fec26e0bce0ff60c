#include "export/bundle/PrebuiltTemplate.h"

#include "export/ExportDestination.h"
#include "export/bundle/BundleIdentity.h"
#include "export/bundle/PluginInstall.h"
#include "services/FileCopy.h"

namespace
{
    void reportCleaningAndSigning (const ExportJob& job, const juce::File& bundle)
    {
        juce::String output;

        if (! stripMacExtendedAttributes (job, bundle, output))
            job.warn ("Prebuilt VST3 exported, but extended attribute cleanup failed: " + output);

        if (! adHocSignBundle (job, bundle, output))
            job.warn ("Prebuilt VST3 exported, but ad-hoc signing failed: " + output);
    }
}

juce::File findPrebuiltVST3Template (PluginType type, const ExportPlatform& platform)
{
    const auto isEffect = type == PluginType::effect;
    const juce::String bundle (isEffect ? "VantrelFX.vst3" : "Vantrel.vst3");
    const juce::String artefacts (isEffect ? "VantrelExportFX_artefacts" : "VantrelExport_artefacts");
    const auto prebuilt = juce::String ("PrebuiltTemplates/") + platform.getBundleSystem() + "/VST3/" + bundle;
    const auto inApplication = platform.application.getChildFile ("Contents/Resources"),
               beside = platform.application.getParentDirectory();

    std::vector<juce::File> candidates;
    const auto add = [&] (const juce::File& folder, bool withBuilds)
    {
        candidates.push_back (folder.getChildFile (prebuilt));
        candidates.push_back (folder.getChildFile ("Templates").getChildFile (bundle));

        if (withBuilds)
            for (const auto* build : { "build-prebuilt", "build" })
                for (const auto* artefactFolder : { "Release/VST3", "VST3" })
                    candidates.push_back (folder.getChildFile ("ExportTemplate").getChildFile (build)
                                                .getChildFile (artefacts + "/" + artefactFolder + "/" + bundle));
    };

    add (inApplication, true);
    add (beside, false);

    if (platform.sharedFolder != juce::File())
        add (platform.sharedFolder, true);

    for (const auto& candidate : candidates)
        if (findBundleModule (candidate, platform.moduleFolder) != juce::File())
            return candidate;

    return {};
}

bool exportPrebuiltPlugin (const ExportJob& job, juce::String& errorText)
{
    const auto& context = job.context;
    const auto source = findPrebuiltVST3Template (context.pluginType, job.platform);
    const auto kind = job.platform.getBundleSystem()
                    + juce::String (context.pluginType == PluginType::effect ? " FX " : " instrument ");

    if (source == juce::File())
    {
        errorText = "Prebuilt " + kind + "VST3 template is missing.";
        return false;
    }

    job.report ("Using prebuilt " + kind + "shell: " + source.getFullPathName());
    const auto bundle = context.outputDirectory.getChildFile (getExportFileName (context.pluginName) + ".vst3");

    if (! removeExistingExportItem (bundle, bundle.getFileName(), errorText))
        return false;

    errorText = "Could not copy prebuilt VST3 template to:\n" + bundle.getFullPathName();
    const auto isMade = copyBundle (source, bundle, job.shouldStop) && makeBundleTheProjects (job, bundle, errorText);

    if (isMade)
        reportCleaningAndSigning (job, bundle);
    else if (isDiskFull (bundle))
        errorText << "\nThere is no space left on the disk.";

    if (! isMade || job.shouldStop())
    {
        bundle.deleteRecursively(); // half a plug-in could be taken for a whole one
        return false;
    }

    errorText.clear();
    job.announce ("Prebuilt " + kind + "VST3 created: " + bundle.getFullPathName());
    return true;
}
