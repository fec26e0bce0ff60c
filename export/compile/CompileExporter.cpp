/*
 * Exports a plug-in by writing a CMake project, running CMake on it and copying the built bundles
 * to the output folder and, if wanted, to where hosts look. exportPlugin leads through generate,
 * build and installToSystem, and the first step that returns false ends the export. fail leaves
 * the reason in lastError, while warn gathers troubles that the export survives. Copying and
 * installing share one Replacements object, and exportPlugin alone decides at the end whether it
 * is undone or kept.
 */
#include "export/compile/CompileExporter.h"

#include "export/bundle/BundleIdentity.h"
#include "export/bundle/BundleResources.h"
#include "export/bundle/PluginInstall.h"
#include "export/compile/BuildProgress.h"
#include "export/compile/CMakeScript.h"
#include "export/compile/GeneratedProject.h"
#include "services/FileCopy.h"

namespace
{
    constexpr int tailLength = 2000; // of a tool's output, in a message
    constexpr auto fullDisk = "No space left on device"; // as tools say it

    // Prefers the bundle named like the target, whatever its case, and else takes the first one
    // there. With no bundle at all, juce::Array gives a default File for index 0, so callers have
    // to test exists().
    juce::File findBuilt (const juce::File& buildFolder, const juce::String& target, const char* format,
                          const juce::String& extension)
    {
        // The format's folder lies below Release or directly in the artefacts folder, depending on
        // how the build was configured.
        const auto artefacts = buildFolder.getChildFile (target + "_artefacts");
        const auto release = artefacts.getChildFile ("Release").getChildFile (format);
        const auto bundles = (release.isDirectory() ? release : artefacts.getChildFile (format))
                                 .findChildFiles (juce::File::findDirectories, false, "*" + extension);

        for (const auto& bundle : bundles)
            if (bundle.getFileName().equalsIgnoreCase (target + extension))
                return bundle;

        return bundles[0];
    }

    // The name here is the plug-in's own, not the CMake target's that findBuilt looks for.
    // Copying, announcing and installing all ask this function, so they agree on the place.
    juce::File getOutput (const CompileExporter::ExportConfig& config, const char* extension)
    {
        return config.outputDirectory.getChildFile (getExportFileName (config.pluginName) + extension);
    }

    bool hasChangedSince (const juce::File& folder, juce::Time time)
    {
        // A file written at 5.7 s may be stamped 5. If the last look was at 5.4 s, it would seem
        // old; compared with 4.4 s it counts as new.
        const auto earliest = time - juce::RelativeTime::seconds (1); // files tell whole seconds
        const juce::RangedDirectoryIterator files (folder, true, "*", juce::File::findFiles);
        return std::any_of (files, juce::RangedDirectoryIterator(), [earliest] (const auto& file) { return file.getModificationTime() > earliest; });
    }

    /** The end of a tool's output, and what matters most of it. */
    juce::String getTail (const juce::String& output)
    {
        // Compilers can write much after the disk got full, so the phrase may lie before the last
        // 2000 characters. Put in front, it survives the cut, and getFriendlyExportError can find
        // it.
        return (output.contains (fullDisk) ? juce::String (fullDisk) + "\n" : juce::String()) + output.getLastCharacters (tailLength);
    }

    /** The first line is ours, the rest is a tool's. */
    bool isTimeOut (const juce::String& error)
    {
        // Without the cut, a compiler message about something that timed out would make
        // exportPlugin keep a broken build for the next time.
        return error.upToFirstOccurrenceOf ("\n", false, false).contains ("timed out");
    }
}

CompileExporter::ExportConfig CompileExporter::ExportConfig::createFor (const ExportContext& context)
{
    // What isn't set here keeps its default: installs stays true, and resourceFiles and
    // sampleFiles stay empty until the caller fills them.
    ExportConfig config;
    config.pluginName = context.pluginName;
    config.companyName = context.companyName;
    config.pluginCode = context.uniqueCode;
    config.isSynth = context.pluginType == PluginType::instrument;
    config.vst3Category = config.isSynth ? "Instrument|Synth" : "Fx";
    config.outputDirectory = context.outputDirectory;
    config.projectState = context.projectState;
    config.shippedProject = context.shippedProject;
    return config;
}

bool CompileExporter::exportPlugin (const ExportConfig& config)
{
    // An exporter may be used again, so the messages of the run before must go first.
    lastError.clear();
    exportWarnings.clear();
    const CompileSources sources (job.platform);

    if (config.pluginName.isEmpty())          return fail ("Plugin name cannot be empty");
    if (config.companyName.isEmpty())         return fail ("Company name cannot be empty");
    if (! sources.framework.exists())         return fail ("JUCE not found. Please ensure JUCE is installed.");
    if (! sources.exportTemplate.exists())    return fail ("Export template not found.");

    // The project keeps references to config, sources and job, so these have to outlive it.
    GeneratedProject project (config, sources, job);
    const auto isBuilt = generate (project) && build (config, project.getFolder());

    // A tool may fail on a full disk without saying so. The phrase goes on a line of its own,
    // because isTimeOut judges by the first line only.
    if (! isBuilt && ! job.shouldStop() && isDiskFull (config.outputDirectory))
        lastError << "\n" << fullDisk;

    // The folder has three fates: success or a stop deletes it whole, a timeout keeps it with a
    // mark to continue, and another failure drops just the compiled part, so that the sources can
    // be looked at.
    if (isBuilt || job.shouldStop())
        project.getFolder().deleteRecursively(); // hundreds of megabytes, full of this computer's paths
    else if (isTimeOut (lastError))
        project.continueBuildNextTime();
    else
        project.removeBuild();

    // The copying may have replaced bundles in the output folder before a later step failed, so
    // this has to come before the return.
    if (! isBuilt)
    {
        replacements.undo();
        return false;
    }

    // Goes by what is in the output folder, as a failed Audio Unit is only a warning and may be
    // missing here.
    for (const auto& [format, extension] : { std::pair { "VST3", ".vst3" }, { "AU", ".component" } })
        if (const auto bundle = getOutput (config, extension); bundle.exists())
            job.announce (format + (" created: " + bundle.getFullPathName()));

    // Installing can't fail the export, since the plug-in is already in the output folder;
    // troubles become warnings.
    if (config.installs)
    {
        setProgress (0.95f, "Installing to system...");
        installToSystem (config);
    }

    // A stop may come while installing, which has no result to tell it. The undo covers installed
    // bundles too, as they went through the same replacements, and fail puts in the text for a
    // cancelled export.
    if (job.shouldStop())
    {
        replacements.undo();
        return fail ({});
    }

    replacements.keep();
    setProgress (1.0f, "Export complete!");
    return true;
}

// Runs the steps as pointers to member functions, so that progress and failure are handled in one
// place. Their order matters: the first one clears the folder that the others write into, and
// embedProjectData creates the Resources folder that copyResources fills.
bool CompileExporter::generate (GeneratedProject& project)
{
    struct Step { float progress; const char* name; bool (GeneratedProject::*run)(); };

    for (const auto& step : { Step { 0.05f, "Creating project directory...", &GeneratedProject::createProjectDirectory },
                              Step { 0.1f,  "Copying template files...",     &GeneratedProject::copyTemplateFiles },
                              Step { 0.2f,  "Generating CMakeLists.txt...",  &GeneratedProject::generateCMakeLists },
                              Step { 0.25f, "Embedding project data...",     &GeneratedProject::embedProjectData },
                              Step { 0.3f,  "Copying resources...",          &GeneratedProject::copyResources } })
    {
        setProgress (step.progress, step.name);

        // The project keeps its own error text; fail takes it over, or replaces it when the user
        // has cancelled.
        if (! (project.*step.run)())
            return fail (project.error);
    }

    return true;
}

bool CompileExporter::build (const ExportConfig& config, const juce::File& projectFolder)
{
    // GeneratedProject keeps or removes its compiled part under this very name, so the two must
    // stay the same.
    const auto buildFolder = projectFolder.getChildFile ("build");
    setProgress (0.4f, "Running CMake configure...");

    if (! runCMakeConfigure (projectFolder, buildFolder))
        return false;

    setProgress (0.6f, "Compiling plugin...");

    if (! runCMakeBuild (config, buildFolder))
        return false;

    setProgress (0.85f, "Copying output...");
    return copyOutputPlugin (config, buildFolder);
}

bool CompileExporter::runCMakeConfigure (const juce::File& projectFolder, const juce::File& buildFolder)
{
    const auto& platform = job.platform;

    // This also succeeds when the folder is already there, as it is when an earlier build is
    // continued.
    if (buildFolder.createDirectory().failed())
        return fail ("Failed to create build directory");

    juce::StringArray command { platform.cmake, "-S", projectFolder.getFullPathName(),
                                "-B", buildFolder.getFullPathName() };

    // Visual Studio projects hold several configurations and get theirs from --config when
    // building; makefiles have to be told now.
    if (platform.isWindows)
        command.addArray ({ "-G", "Visual Studio 17 2022", "-A", "x64" });
    else
        command.add ("-DCMAKE_BUILD_TYPE=Release"); // makefiles pass over the build's --config

    // Builds for both processor types in one bundle, whatever Mac it is compiled on.
    if (platform.isMac)
        command.addArray ({ "-DCMAKE_OSX_ARCHITECTURES=arm64;x86_64", "-DCMAKE_OSX_DEPLOYMENT_TARGET=10.15" }); // not the author's own

    const auto result = runCMake (command, buildFolder, platform.configureTimeoutMs);

    // The order of the checks gives the most exact message: a tool that never started has no
    // output to show, and one that ran out of time has no final error.
    if (! result.hasStarted)
        return fail (platform.isMac ? "Failed to start CMake configure. Is CMake installed at /opt/homebrew/bin/cmake?"
                                    : "Failed to start CMake configure. Is CMake installed?");

    if (result.hasTimedOut)
        return fail ("CMake configure timed out");

    return result.succeeded() || fail ("CMake configure failed:\n" + getTail (result.output));
}

/** The time limit counts from the last line or file: a busy machine may take hours, and a linker say nothing for long. */
ProcessResult CompileExporter::runCMake (const juce::StringArray& command, const juce::File& buildFolder, int timeoutMs,
                                         const std::function<void (const juce::String&)>& onLine)
{
    // Both are shared by the two lambdas below, which may refer to them because runProcess returns
    // only when it has a result.
    auto hasNewLine = false;
    auto lastLook = juce::Time::getCurrentTime();

    return runProcess (command, timeoutMs, job.shouldStop, [&] (const juce::String& line)
    {
        hasNewLine = true;
        juce::NullCheckedInvocation::invoke (onLine, line);
    },
    [&]
    {
        // The new time is taken before the folder is searched, so a file written during the search
        // counts at the next look. A new line spares the search altogether.
        const auto before = std::exchange (lastLook, juce::Time::getCurrentTime());
        return std::exchange (hasNewLine, false) || hasChangedSince (buildFolder, before);
    });
}

bool CompileExporter::runCMakeBuild (const ExportConfig& config, const juce::File& buildFolder)
{
    // JUCE makes one target for each format, named after the plug-in's target with the format
    // behind it.
    const auto target = getCMakeTargetName (config.pluginName);

    if (! job.platform.isMac)
        return buildTarget (buildFolder, target + "_VST3", true, { 0.6f, 0.85f });

    // The two targets split the range from 0.6 to 0.85 between them. The Audio Unit comes second
    // and is optional, so it isn't tried when the VST3 has failed.
    return buildTarget (buildFolder, target + "_VST3", true, { 0.6f, 0.77f })
        && buildTarget (buildFolder, target + "_AU", false, { 0.77f, 0.85f });
}

bool CompileExporter::buildTarget (const juce::File& buildFolder, const juce::String& target, bool isRequired,
                                   juce::Range<float> share)
{
    setProgress (share.getStart(), "Building " + target + "...");
    std::optional<float> done; // the bar doesn't go back for a line without a percentage

    const auto result = runCMake ({ job.platform.cmake, "--build", buildFolder.getFullPathName(), "--config", "Release",
                                    "--target", target, "--parallel", juce::String (juce::SystemStats::getNumCpus()) },
                                  buildFolder, job.platform.compileTimeoutMs, [&] (const juce::String& line)
    {
        if (const auto fraction = readPercentage (line))
            done = fraction;

        setProgress (share.getStart() + done.value_or (0.5f) * share.getLength(),
                     "Building"); // words of the line would choose another step's phrase
    });

    const auto tail = getTail (result.output);

    if (result.succeeded())
        return true;

    // A stop has to end the export even during an optional target; as a mere warning it would let
    // the copying begin.
    if (isRequired || result.wasStopped)
        return fail (! result.hasStarted ? "Failed to start CMake build for target " + target
                   : result.hasTimedOut  ? "CMake build timed out (>20 minutes) for target " + target
                                         : "CMake build failed for target " + target + ":\n" + tail);

    // The caller goes on without this format, and copyOutputPlugin finds out for itself whether
    // its bundle exists.
    warn (! result.hasStarted ? "Failed to start optional build target " + target
        : result.hasTimedOut  ? "Optional build target " + target + " timed out"
                              : "Optional build target " + target + " failed:\n" + tail);
    return true;
}

bool CompileExporter::copyOutputPlugin (const ExportConfig& config, const juce::File& buildFolder)
{
    const auto target = getCMakeTargetName (config.pluginName);
    // The bundle gets its real name by this copy: built is named after the CMake target, the copy
    // after the plug-in.
    const auto built = findBuilt (buildFolder, target, "VST3", ".vst3"), bundle = getOutput (config, ".vst3");

    if (! built.exists())
        return fail ("Built VST3 not found");

    const auto moduleFolder = job.platform.isWindows ? windowsModuleFolder : job.platform.moduleFolder;

    // Checked before makeRoom, so that a bundle without its module doesn't push out a good one
    // from an earlier export.
    if (findBundleModule (built, moduleFolder) == juce::File())
        return fail ("Built VST3 is missing its executable: " + built.getFullPathName());

    juce::String output;

    if (! replacements.makeRoom (bundle, output) || ! copyBundle (built, bundle, job.shouldStop))
        return fail ("Failed to copy VST3 to output directory: " + bundle.getFullPathName());

    // The compiled module is the prebuilt one: it learns who it is from the files around it.
    ExportContext project;
    project.pluginName = config.pluginName;
    project.companyName = config.companyName;
    project.pluginType = config.isSynth ? PluginType::instrument : PluginType::effect;
    project.projectState = config.projectState;
    project.shippedProject = config.shippedProject;
    // Shares the platform, log, summary and stop of our own job, but carries the context that the
    // functions filling a bundle read the project from.
    const ExportJob filling { project, job.platform, job.log, job.summary, job.shouldStop };

    if (! makeBundleTheProjects (filling, bundle, output))
        return fail (output);

    // Signing comes last, because a file changed afterwards would break the signature. The bundle
    // stays even if signing fails.
    if (! adHocSignBundle (job, bundle, output))
        warn ("VST3 exported, but code signing failed: " + output);

    // A missing Audio Unit is no error here, as buildTarget has already warned about it.
    if (const auto audioUnit = findBuilt (buildFolder, target, "AU", ".component");
        job.platform.isMac && audioUnit.exists())
        copyAudioUnit (filling, audioUnit, getOutput (config, ".component"));

    // copyAudioUnit returns nothing, so a stop during its work shows only here.
    return ! job.shouldStop() || fail ({});
}

// Copies, fills and signs in this order, each only if the one before went well. Every failure ends
// as a warning, since the VST3 is already in place.
void CompileExporter::copyAudioUnit (const ExportJob& filling, const juce::File& built, const juce::File& target)
{
    juce::String output;

    if (findBundleModule (built, job.platform.moduleFolder) == juce::File())
    {
        warn ("Built AU is missing its executable and was not copied: " + built.getFullPathName());
    }
    else if (! replacements.makeRoom (target, output) || ! copyBundle (built, target, job.shouldStop)
              || ! writeProjectIntoBundle (filling, target, output))
    {
        // An incomplete bundle must not stay: exportPlugin would announce it and installToSystem
        // install it, as both ask only whether it exists.
        target.deleteRecursively();
        warn ("Failed to copy AU to output directory");
    }
    else if (! adHocSignBundle (job, target, output))
    {
        warn ("AU exported, but code signing failed: " + output);
    }
}

void CompileExporter::installToSystem (const ExportConfig& config)
{
    struct Format { juce::String name; const char *extension, *place; };
    auto isAnyInstalled = false;

    for (const auto& format : { Format { "VST3", ".vst3", "a DAW scan folder" },
                                Format { "AU", ".component", "the Audio Unit folder" } })
    {
        // Installs the copy in the output folder, which is already filled and signed, not the one
        // in the build folder.
        const auto bundle = getOutput (config, format.extension);
        juce::File installed;
        juce::String notes;

        if (! bundle.exists() || (format.name == "AU" && ! job.platform.isMac))
            continue;

        if (installBundleToDawFolder (job, bundle, bundle.getFileName(), replacements, installed, notes))
        {
            isAnyInstalled = true;
            job.announce (format.name + " auto-installed to DAW folder: " + installed.getFullPathName());
            // Even a successful install may have notes; warn passes on to the job only those with
            // text.
            warn (notes);
        }
        else
        {
            warn ("Could not auto-install " + format.name + " to " + format.place + ":\n" + notes);
        }
    }

    if (! isAnyInstalled)
        warn ("Plugin is still exported to:\n" + config.outputDirectory.getFullPathName());
}

// Keeps the fraction for those who read progress, and tells the callback, if there is one, on the
// exporting thread.
void CompileExporter::setProgress (float fraction, const juce::String& step)
{
    progress = fraction;

    if (progressCallback != nullptr)
        progressCallback (fraction, getProgressPhrase (fraction, step));
}

bool CompileExporter::fail (const juce::String& error)
{
    // Once a stop is asked for, whatever failed is most likely a result of it, so the given text
    // is dropped. This is why callers may pass an empty one.
    lastError = job.shouldStop() ? "Export cancelled" : error;
    job.report (lastError); // the user may be shown a friendlier one
    return false;
}

void CompileExporter::warn (const juce::String& warning)
{
    appendInstallMessage (exportWarnings, warning);

    if (warning.trim().isNotEmpty())
        job.warn (warning);
}

// The order of the checks matters: messages about timeouts and a full disk often contain "CMake"
// or "build" too, and the word list below would claim them first.
juce::String getFriendlyExportError (const juce::String& error)
{
    if (isTimeOut (error))
        return error + ".\n\nPlease export again: it goes on with what is compiled by now.";

    if (error.contains (fullDisk))
        return "The disk got full while the plug-in was being compiled, which takes up to 1 GB. Please make room and export again.";

    // "Failed to create Source directory" is caught by "directory", for example, while "Plugin
    // name cannot be empty" has none of these words and reaches the user as it is.
    for (const auto* word : { "cmake", "source file", "directory", "build" })
        if (error.containsIgnoreCase (word))
            return "Vantrel's prebuilt plug-in is missing, and compiling one failed. Please install Vantrel again. \"Copy Report\" "
                   "tells what the compiler said.";

    return error;
}
