#include "export/BuildThread.h"

#include "export/ExportDestination.h"
#include "export/bundle/PrebuiltTemplate.h"
#include "export/bundle/WindowsPackage.h"
#include "export/compile/CompileExporter.h"

BuildThread::BuildThread (std::shared_ptr<ExportContext> exportContext, const ExportPlatform& exportPlatform,
                          RMemoryLog& log, std::function<void (const Report&)> onReport)
    : Thread ("ExportBuild"), context (std::move (exportContext)), platform (exportPlatform),
      report (std::move (onReport)),
      job { *context, platform, log, context->summary, [this] { return threadShouldExit(); },
            [this] (double fraction) { report ({ ExportState::building, {}, fraction }); } }
{
}

BuildThread::~BuildThread()    { stopThread (-1); }

void BuildThread::run()
{
    context->windowsPackageFile.reset();

    if (buildPlugins() && ! threadShouldExit())
        report ({ ExportState::resources, {}, 1.0 });
    else
        removeUnfinishedExport (*context);
}

bool BuildThread::buildPlugins()
{
    return (! context->exportWindows || packWindowsPlugin())
        && (! context->exportMac || threadShouldExit() || buildNativePlugin());
}

bool BuildThread::buildNativePlugin()
{
    const juce::String system (platform.getBundleSystem());
    job.report ("Preparing prebuilt " + system + " VST3 template...");
    report ({ ExportState::building, "Preparing prebuilt " + system + " VST3..." });
    juce::String error;

    if (exportPrebuiltPlugin (job, error))
    {
        job.report (system + " prebuilt capsule cleared for orbit");
        return true;
    }

    if (threadShouldExit())
        return false;

    job.report ("Prebuilt " + system + " route unavailable: " + error);

    if (findPrebuiltVST3Template (context->pluginType, platform) != juce::File())
    {
        reportFailure (error); // a full disk, for one, which a compiler won't mend
        return false;
    }

    job.report ("Falling back to native compile export.");
    report ({ ExportState::building, "Prebuilt template missing. Falling back to native build..." });
    return buildFromSource();
}

bool BuildThread::packWindowsPlugin()
{
    report ({ ExportState::armed, "Packing the Windows VST3 capsule..." });
    context->windowsPackageFile = std::make_unique<juce::TemporaryFile>();
    VantrelPluginInfo::Data info;
    info.init (context->pluginName, context->companyName, context->uniqueCode);
    juce::String error;

    if (! exportWindowsVST3Plugin (job, context->windowsPackageFile->getFile(), info, error))
    {
        job.report ("Windows VST3 capsule failed launch check");
        report ({ ExportState::failed, "VST3 capsule failed launch check\n" + error });
        return false;
    }

    job.report ("Windows VST3 capsule sealed");

    if (! context->exportMac)
        job.report ("Handing capsule to the resource refinery");

    return true;
}

bool BuildThread::buildFromSource()
{
    CompileExporter exporter (job);
    exporter.progressCallback = [this] (float fraction, const juce::String& status)
    {
        report ({ ExportState::building, status, juce::jlimit (0.0, 1.0, (double) fraction) });
    };

    auto config = CompileExporter::ExportConfig::createFor (*context);
    config.installs = false; // not before all else is done

    if (exporter.exportPlugin (config))
    {
        job.report (platform.getBundleSystem() + juce::String (" capsule cleared for orbit"));
        return true;
    }

    reportFailure (getFriendlyExportError (exporter.lastError));
    return false;
}

void BuildThread::reportFailure (const juce::String& error)
{
    const auto failure = (platform.isLinux() ? "Linux" : "Mac") + juce::String (" export failed:");
    job.report (failure + " " + error);
    report ({ ExportState::failed, failure + "\n" + error });
}
