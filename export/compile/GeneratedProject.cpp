/*
 * Writes a CMake project with the plug-in's sources, state, pictures and samples into a folder of
 * its own below the output folder. The constructor only chooses the folder; the steps then fill
 * it, beginning with createProjectDirectory, which clears what an earlier export left. Two empty
 * marker files carry knowledge from one export to the next: that the folder is ours, and that its
 * build is to be continued.
 */
#include "export/compile/GeneratedProject.h"

#include "export/TextFiles.h"
#include "export/bundle/BundleResources.h"
#include "export/compile/CMakeScript.h"
#include "model/IDs.h"
#include "services/FileCopy.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"

namespace
{
    constexpr auto markerName = ".vantrel-generated", unfinishedName = ".vantrel-unfinished", buildName = "build";

    /** All but a build that is to be continued. */
    bool removeOlder (const juce::File& folder)
    {
        // Without the mark, nothing in the folder is worth keeping.
        if (! folder.getChildFile (unfinishedName).exists())
            return folder.deleteRecursively();

        const auto children = folder.findChildFiles (juce::File::findFilesAndDirectories, false);

        // Both markers go as well, so a build is continued only once unless it runs out of time
        // again. The first child that can't be deleted ends this with false.
        return std::all_of (children.begin(), children.end(), [] (const auto& child)
        {
            return child.getFileName() == buildName || child.deleteRecursively();
        });
    }

    juce::File chooseFolder (const CompileExporter::ExportConfig& config)
    {
        // Takes the first name that is free or carries our marker. If somebody else's folder is
        // called Synth_build, the project goes into Synth_build2.
        for (int number = 1;; ++number)
        {
            const auto name = getCMakeTargetName (config.pluginName) + "_build"
                            + (number > 1 ? juce::String (number) : juce::String());

            if (const auto folder = config.outputDirectory.getChildFile (name);
                ! folder.exists() || folder.getChildFile (markerName).exists())
                return folder;
        }
    }
}

// Members are initialised in the order of their declaration: folder needs config, and resources
// needs folder, so that order must stay.
GeneratedProject::GeneratedProject (const CompileExporter::ExportConfig& exportConfig,
                                    const CompileSources& compileSources, const ExportJob& exportJob)
    : config (exportConfig), sources (compileSources), job (exportJob),
      folder (chooseFolder (config)), resources (folder.getChildFile ("Resources"))
{
}

bool GeneratedProject::createProjectDirectory()
{
    // Creating the marker also creates the folder. Without it, the next export would take this
    // folder for somebody else's and choose another number.
    return (removeOlder (folder) && folder.getChildFile (markerName).create().wasOk())
        || fail ("Failed to create project directory: " + folder.getFullPathName());
}

bool GeneratedProject::copyTemplateFiles()
{
    const auto target = folder.getChildFile ("Source");

    if (target.createDirectory().failed())
        return fail ("Failed to create Source directory");

    for (const auto& file : sources.exportTemplate.getChildFile ("Source").findChildFiles (juce::File::findFiles, false))
        if (! copyFile (file, target.getChildFile (FileUtil::safePathPart (file.getFileName()))))
            return fail ("Failed to copy: " + file.getFileName());

    return true;
}

bool GeneratedProject::generateCMakeLists()
{
    if (! sources.module.exists())
        return fail ("VantrelModule not found. Please install the export resources or run from the Vantrel source tree.");

    return writeTextFile (folder.getChildFile ("CMakeLists.txt"), createCMakeScript (config, sources, job.platform))
        || fail ("Failed to write CMakeLists.txt");
}

bool GeneratedProject::embedProjectData()
{
    if (resources.createDirectory().failed())
        return fail ("Failed to create Resources directory");

    // A project that was already made is used again; otherwise it is made here from the state.
    const auto project = config.shippedProject != nullptr
                             ? config.shippedProject
                             : std::make_shared<ShippedProject> (config.projectState,
                                                                 config.isSynth ? PluginType::instrument : PluginType::effect);

    // The function writes its reason into error itself, so fail isn't needed.
    if (! writeStateAndPictures (*project, resources, error, job.shouldStop))
        return false;

    // Pictures below the interface come first; those directly below the root are used only when
    // the interface has no such list.
    const auto inInterface = project->tree.getChildWithName (IDs::GUI).getChildWithName (IDs::IMAGES);

    for (const auto& image : inInterface.isValid() ? inInterface : project->tree.getChildWithName (IDs::IMAGES))
    {
        juce::MemoryInputStream bytes (getDataFromString (image[IDs::imageData].toString()));

        if (bytes.getTotalLength() > 0)
            copyStream (bytes, resources.getChildFile (FileUtil::safePathPart (image.getType().toString()) + ".png"));
    }

    return true;
}

bool GeneratedProject::copyResources()
{
    // A file that no longer exists is passed over and counts as done; only one that is there but
    // can't be copied ends the export.
    const auto copy = [this] (const juce::File& file, const juce::String& name)
    {
        return ! file.existsAsFile()
            || copyFile (file, resources.getChildFile (FileUtil::safePathPart (name)), job.shouldStop);
    };

    for (const auto& [name, file] : config.resourceFiles)
        if (! copy (file, name))
            return fail ("Failed to copy sample: " + file.getFullPathName());

    if (config.resourceFiles.empty())
        for (const auto& file : config.sampleFiles)
            if (! copy (file, file.getFileName()))
                return fail ("Failed to copy sample: " + file.getFileName());

    return true;
}

void GeneratedProject::continueBuildNextTime() const    { folder.getChildFile (unfinishedName).create(); }
// The sources and the marker stay, so the next export still knows the folder as ours and may
// replace it.
void GeneratedProject::removeBuild() const              { folder.getChildFile (buildName).deleteRecursively(); }

bool GeneratedProject::fail (const juce::String& text)
{
    error = text;
    return false;
}
