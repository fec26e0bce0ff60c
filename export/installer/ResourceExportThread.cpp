#include "export/installer/ResourceExportThread.h"

#include "export/bundle/PluginInstall.h"
#include "export/bundle/ShippedProject.h"
#include "export/bundle/WindowsPackage.h"
#include "export/container/MonolithWriter.h"
#include "export/installer/InstallerBuilder.h"
#include "export/installer/Publishing.h"
#include "services/FileCopy.h"
#include "services/FileReplacement.h"
#include "services/FileUtil.h"

ResourceExportThread::ResourceExportThread (std::shared_ptr<ExportContext> exportContext,
                                            const ExportPlatform& exportPlatform, RMemoryLog& log)
    : Thread ("ResourceExportThread"), context (std::move (exportContext)), platform (exportPlatform),
      job { *context, platform, log, context->summary, [this] { return threadShouldExit(); } }
{
}

ResourceExportThread::~ResourceExportThread()    { stopThread (-1); }

juce::String ResourceExportThread::getStatus() const
{
    const juce::ScopedLock scopedLock { statusLock };
    return status;
}

void ResourceExportThread::setStatus (const juce::String& text, std::optional<double> newProgress)
{
    progress = newProgress.value_or (progress);
    const juce::ScopedLock scopedLock { statusLock };
    status = text;
}

bool ResourceExportThread::fail (const juce::String& statusText, const juce::String& logLine)
{
    job.report (logLine);
    setStatus (statusText);
    return false;
}

juce::File ResourceExportThread::getOutput (const juce::String& ending) const
{
    return context->outputDirectory.getChildFile (getExportFileName (context->pluginName) + ending);
}

juce::File ResourceExportThread::getDataFolder() const
{
    return FileUtil::getPluginAppDataDir (context->companyName, context->pluginName);
}

//==============================================================================
void ResourceExportThread::run()
{
    job.report ("Starting export...");
    setStatus ("Creating plugin data file...", 0.1);

    if (const auto result = context->outputDirectory.createDirectory(); result.failed())
        fail ("Failed to create output directory", "Failed to create output directory: " + result.getErrorMessage());
    else if (context->quickExport ? runQuickRoute() : runInstallerRoute())
        success = true;

    while (success && ! isKept && ! threadShouldExit()) // the user may be pressing "Cancel"
        wait (100);

    if (isKept)
    {
        replacements.keep();
        removeReplacedExport (*context);
    }
    else
    {
        replacements.undo();

        if (! context->quickExport)
            removeUnfinishedExport (*context);
    }
}

void ResourceExportThread::keep()
{
    isKept = true;
    notify();
    waitForThreadToExit (2000); // it only deletes what is replaced
}

bool ResourceExportThread::writeContainer (const juce::File& file)
{
    job.report ("Temp monolith path: " + file.getFullPathName());
    setStatus ("Writing instrument data...", 0.15);

    const auto& shipped = getShippedProject (*context, job.shouldStop); // customers get this file too
    Monolith::Writer writer;
    writer.shouldStop = job.shouldStop;
    writer.open (file, VantrelPluginInfo::packCode (context->uniqueCode), false);

    if (! writer.addInstrument (shipped.tree))
        return fail ("Failed to write instrument data" + writer.getReason(), "Failed to add instrument to monolith");

    if (context->pluginType == PluginType::effect)
    {
        job.report ("FX Plugin export - skipping samples");
    }
    else
    {
        constexpr double start = 0.3, end = 0.5;
        setStatus ("Packing samples...", start);
        writer.showProgress = [this] (double fraction) { progress = start + fraction * (end - start); };
        juce::String error ("Failed to pack samples");

        // An installer build has made its plug-in without the missing ones, and has named them.
        if (! writer.addInstrumentSamples (context->projectState, error,
                                           { .skipsMissingSamples = ! context->quickExport }, shipped.tree))
            return fail (error, "Failed to add samples to monolith: " + error);
    }

    if (context->screenshot.isValid())
    {
        setStatus ("Adding screenshot...", 0.5);

        if (! writer.addImage (Monolith::hashPath ("SCREENSHOT"), context->screenshot))
            return fail ("Failed to add screenshot" + writer.getReason(), "Failed to add screenshot to monolith");
    }

    progress = 0.55;
    return ! threadShouldExit();
}

bool ResourceExportThread::runQuickRoute()
{
    const auto target = context->outputDirectory.getChildFile (Monolith::fileName);
    job.report ("Monolith path: " + target.getFullPathName());
    const auto container = createReplacement (target);

    if (! writeContainer (container.getFile()))
        return false;

    setStatus ("Finalizing...", 0.9);
    juce::String error;
    const auto isMoved = ! target.isDirectory() && replacements.put (container.getFile(), target, error);
    progress = 1.0;

    if (! isMoved)
        return fail ("Failed to write output file", "Failed write monolith from temp");

    job.announce ("Quick export successful: " + target.getFullPathName());
    job.summary.results.add ("This is only the project's data. Build Installer makes the plug-in.");
    setStatus ("Export complete!");
    return true;
}

bool ResourceExportThread::runInstallerRoute()
{
    {
        const auto target = getOutput ("_Data").getChildFile (Monolith::fileName);

        if (const auto result = target.getParentDirectory().createDirectory(); result.failed())
            return fail ("Failed to create output directory",
                         "Failed to create output directory: " + result.getErrorMessage());

        const auto container = createReplacement (target); // of gigabytes: the system's temporary folder may be small

        if (! writeContainer (container.getFile()))
            return false;

        placeContainer (container);
    }

    if (threadShouldExit()
         || (context->exportWindows && context->windowsPackageFile != nullptr && ! deliverWindowsPackage()))
        return false;

    context->windowsPackageFile.reset();
    progress = 0.95;
    makeInstallers();

    if (threadShouldExit())
        return false;

    install();

    if (threadShouldExit())
        return false;

    const auto outcome = publishPackage(); // last, as it can't be taken back

    if (threadShouldExit())
        return false;

    setStatus (outcome, 1.0);
    writeFinalReport();
    return true;
}

//==============================================================================
void ResourceExportThread::placeContainer (const juce::TemporaryFile& container)
{
    setStatus ("Creating portable data bundle...");

    if (putInPlace (container))
        job.announce ("Portable data bundle created: " + getOutput ("_Data").getFullPathName());
    else
        job.warn ("Warning: Failed to create portable data bundle");

    progress = 0.75;
}

void ResourceExportThread::install()
{
    setStatus ("Installing the plug-in...");
    installExportedPlugins (job, replacements);
    setStatus ("Installing plugin data...");

    const auto local = getDataFolder().getChildFile (Monolith::fileName);
    local.getParentDirectory().createDirectory();

    const auto copy = createReplacement (local);
    juce::String error;

    if (! local.isDirectory() && copyFile (getOutput ("_Data").getChildFile (Monolith::fileName), copy.getFile(), job.shouldStop)
         && replacements.put (copy.getFile(), local, error))
        job.report ("Plugin data installed for local testing: " + local.getFullPathName());
    else if (! threadShouldExit())
        job.warn ("Warning: Could not install the plugin data: " + local.getFullPathName());
}

bool ResourceExportThread::deliverWindowsPackage()
{
    setStatus ("Creating VST3 package...");
    const auto zip = getOutput ("_VST3.zip");
    juce::String error;
    juce::File installed;

    if (! removeExistingExportItem (zip, zip.getFileName(), error))
        return fail (error, "ERROR: " + error);

    if (! replaceWithCopy (context->windowsPackageFile->getFile(), zip, job.shouldStop))
    {
        error = "Failed to copy VST3 zip to output. Check folder permissions or choose a different destination.";
        return fail (error, "ERROR: " + error + " Path: " + zip.getFullPathName());
    }

    job.announce ("VST3 package created: " + zip.getFullPathName());

    if (! platform.isWindows)
        job.report ("Windows VST3 package created; auto-install skipped on " + juce::String (platform.getBundleSystem())
                    + ".");
    else if (installVST3ZipToDawFolder (job, zip, replacements, installed, error))
        job.announce ("VST3 auto-installed to DAW folder: " + installed.getFullPathName());
    else
        job.warn ("Warning: VST3 package created, but auto-install failed: " + error);

    return ! threadShouldExit();
}

void ResourceExportThread::makeInstallers()
{
    auto outcome = platform.isLinux() ? writeLinuxInstallNotes (job, replacements) : writeInstallerFiles (job, replacements);

    if (outcome.succeeded && ! platform.isLinux())
    {
        job.report (outcome.summary);
        setStatus ("Building plugin installer...", 0.96);
        outcome = buildPluginInstallers (job, outcome.manifest, replacements);
    }

    if (outcome.succeeded)
        job.announce (outcome.summary);
    else if (! threadShouldExit())
        job.warn ("Warning: " + outcome.summary);

    if (platform.isLinux())
        job.summary.results.add ("For customers: " + getLinuxInstallAdvice (job));

    job.summary.results.add ("The plug-in contains software under the GNU licences AGPL and GPL: whoever gets it may ask "
                             "you for its source code. The file Contents/Resources/Licences.txt in it tells more.");
}

/** Returns the final status. */
juce::String ResourceExportThread::publishPackage()
{
    if (context->mayPublish && CobaltForgeSettings::loadWithoutKey().publishOnExport)
    {
        setStatus ("Shipping to CobaltForge...", 0.97);
        juce::String message;

        if (! publishExportToCobaltForge (*context, CobaltForgeSettings::load(), message, job.shouldStop))
        {
            const juce::String start ("CobaltForge publish failed");
            const auto failure = message.startsWith (start) ? message : start + ": " + message;
            job.warn ("Warning: " + failure);
            return "Installer build complete, but " + failure;
        }

        job.announce ("CobaltForge publish: " + message);
        isKept = true; // customers get it from now on
    }

    return "Installer build complete!";
}

void ResourceExportThread::writeFinalReport()
{
    juce::StringArray lines { "=== INSTALLER BUILD SUCCESSFUL ===",
                              "Plugin data installed to: " + getDataFolder().getFullPathName(),
                              "", "Output files:" };

    for (const auto& [label, file] : { std::pair { "  CLAP: ", getOutput (".clap") },
                                       std::pair { "  VST3: ", getOutput (platform.isLinux() ? ".vst3" : "_VST3.zip") },
                                       std::pair { "  Customer installers: ",
                                                   context->outputDirectory.getChildFile ("Installers") } })
        if (file.exists())
            lines.add (label + file.getFullPathName());

    lines.addArray ({ "", "INSTALLATION:" });

    if (platform.isLinux())
        lines.add ("  " + getLinuxInstallAdvice (job));
    else
        lines.addArray ({ "  Send customers the generated installer from the Installers folder; they should not need "
                          "to find a plug-in folder manually.",
                          "  VST3: Vantrel also auto-installs to the local DAW VST3 folder when permissions allow.",
                          "  If Windows blocks Program Files, use the generated installer or VST3 zip as the manual "
                          "fallback." });

    if (platform.isMac)
    {
        lines.add ("  macOS: If Gatekeeper blocks the installer or plug-in, open System Settings > Privacy & Security "
                   "and click Open Anyway or Allow Anyway.");
        lines.add ("  macOS: Then restart the DAW and rescan plug-ins from the DAW plug-in preferences/manager.");
        lines.add ("  macOS: Customer install notes: " + getInstallNotesFile (*context).getFullPathName());
    }

    for (const auto& line : lines)
        job.report (line);
}
