#include "export/bundle/WindowsPackage.h"

#include "export/ExportDestination.h"
#include "export/TemporaryFolder.h"
#include "export/bundle/BundleIdentity.h"
#include "export/bundle/BundleResources.h"
#include "export/bundle/PluginInstall.h"
#include "export/compile/CompileExporter.h"
#include "services/FileReplacement.h"
#include "services/zip/ZipBuilder.h"
#include "services/zip/ZipUnpacking.h"

#include <map>

namespace
{
    constexpr int compressionLevel = 9;

    bool fail (const ExportJob& job, const juce::String& error, juce::String& errorText)
    {
        job.report ("ERROR: " + error);
        errorText = error;
        return false;
    }

    struct ShellNames
    {
        juce::String bundle, target, kind;
    };

    ShellNames getShellNames (PluginType type)
    {
        return type == PluginType::effect ? ShellNames { "VantrelFX.vst3", "VantrelFXPlugin2", "FX" }
                                          : ShellNames { "Vantrel.vst3", "VantrelPlugin", "Instrument" };
    }

    juce::String getPathInside (const juce::File& file, const juce::File& folder)
    {
        return file.getRelativePathFrom (folder).replaceCharacter ('\\', '/');
    }

    juce::File findShellModule (const juce::File& shell)
    {
        if (shell.existsAsFile())
            return shell;

        for (const auto& file : shell.findChildFiles (juce::File::findFiles, true, "*.vst3"))
            if (getPathInside (file, shell).contains (windowsModuleFolder))
                return file;

        return {};
    }

    juce::File findInstalledShell (const ShellNames& names, const ExportPlatform& platform)
    {
        std::vector folders { platform.getExecutableFolder().getChildFile ("Templates") };

        for (const auto& folder : platform.programFolders)
            folders.push_back (folder.getChildFile ("Templates"));

        if (platform.isWindows && ! platform.vst3Folders.empty())
            folders.push_back (platform.vst3Folders.front());

        for (const auto& folder : folders)
            if (findShellModule (folder.getChildFile (names.bundle)) != juce::File())
                return folder.getChildFile (names.bundle);

        return {};
    }

    /** The newest in a build tree around the program. */
    juce::File findBuiltShell (const ShellNames& names, const ExportPlatform& platform)
    {
        auto root = platform.getExecutableFolder();
        juce::File newest;

        for (int level = 0; level < 6 && newest == juce::File(); ++level, root = root.getParentDirectory())
            for (const auto& bundle : root.getChildFile (names.target + "/" + names.target + "_artefacts/Release/VST3")
                                          .findChildFiles (juce::File::findDirectories, false, "*.vst3"))
                if (findShellModule (bundle) != juce::File()
                     && bundle.getLastModificationTime() > newest.getLastModificationTime())
                    newest = bundle;

        return newest;
    }

    /** The files of one bundle by their paths in it; of two with one path the later counts. */
    class BundleFiles
    {
    public:
        void add (const juce::String& path, const juce::File& file)    { files[path] = file; }
        void remove (const juce::String& path)                         { files.erase (path); }

        void addFolder (const juce::File& folder, const juce::File& exception = {})
        {
            for (const auto& file : folder.findChildFiles (juce::File::findFiles, true))
                if (file != exception)
                    add (getPathInside (file, folder), file.getLinkedTarget()); // Windows makes no links of a zip's
        }

        bool writeZip (const ExportJob& job, const juce::String& bundleName, const juce::File& zip,
                       juce::String& errorText) const
        {
            vantrel::ZipBuilder builder;

            for (const auto& [path, file] : files)
                builder.addFile (file, compressionLevel, bundleName + "/" + path);

            const auto isWritten = replaceFile (zip, [&] (auto& stream)
            {
                return builder.writeToStream (stream, nullptr, job.shouldStop);
            });

            if (! isWritten)
                return fail (job, "Failed to write zip: " + zip.getFullPathName(), errorText);

            job.report ("Exported VST3 successfully: " + zip.getFullPathName());
            return true;
        }

    private:
        std::map<juce::String, juce::File> files;
    };

    juce::String getBundleName (const VantrelPluginInfo::Data& info)
    {
        return getExportFileName (info.pluginName) + ".vst3";
    }

    juce::File findShellAndReport (const ExportJob& job)
    {
        const auto names = getShellNames (job.context.pluginType);
        job.report ("Summoning legacy VST3 shell");
        job.report ("Scanning launch bay for " + names.kind + " shell");

        if (const auto shell = findInstalledShell (names, job.platform); shell != juce::File())
        {
            job.report ("Template capsule acquired");
            return shell;
        }

        const auto shell = findBuiltShell (names, job.platform);
        const auto label = names.kind + " Plugin (" + names.target + ")";

        if (shell != juce::File())
        {
            job.report ("Fresh VST3 capsule acquired");

            if (shell.getLastModificationTime() < juce::Time::getCurrentTime() - juce::RelativeTime::hours (1))
                job.report ("Heads up: launch capsule looks older than expected");
        }
        else if (job.platform.isMac)
        {
            job.report ("ERROR: Windows " + label + " shell is not installed in this macOS build.");
            job.report ("Choose Platform: MacOS for this Mac export, or open the same project in Vantrel on Windows to "
                        "export the Windows VST3.");
        }
        else
        {
            job.report ("ERROR: Could not find freshly built VST3 for " + label + ". Please build the " + label
                        + " target first.");
        }

        return shell;
    }

    bool packShell (const ExportJob& job, const juce::File& shell, const juce::File& zip, const VantrelPluginInfo::Data& info,
                    juce::String& errorText)
    {
        const TemporaryFolder project;
        juce::String error ("Failed to create plugin info stream");

        if (! writeProjectIntoBundle (job, project.folder, error)
             || ! info.save (project.folder.getChildFile ("Contents/Resources/PluginInfo.dat")))
            return fail (job, error, errorText);

        job.report ("Generated moduleinfo.json for: " + info.pluginName);
        const auto module = findShellModule (shell);

        BundleFiles files;
        files.addFolder (shell, module);
        files.remove ("Contents/moduleinfo.json"); // its place in older bundles, where hosts still look
        files.add ("Contents/" + juce::String (windowsModuleFolder) + "/" + getBundleName (info), module.getLinkedTarget());
        files.addFolder (project.folder);
        return files.writeZip (job, getBundleName (info), zip, errorText);
    }

    bool packCompiled (const ExportJob& job, const juce::File& zip, const VantrelPluginInfo::Data& info,
                       juce::String& errorText)
    {
        job.report ("Preparing Windows VST3 launch capsule");

        const TemporaryFolder output;
        auto config = CompileExporter::ExportConfig::createFor (job.context);
        config.outputDirectory = output.folder;
        config.installs = false; // the zip is installed once it stands

        if (config.companyName.isEmpty())
            config.companyName = "Feldmark";

        CompileExporter exporter (job);
        exporter.progressCallback = [&job, last = juce::String()] (float fraction, const juce::String& status) mutable
        {
            const auto line = "[" + juce::String (juce::roundToInt (fraction * 100.0f)) + "%] " + status;

            if (std::exchange (last, line) != line)
                job.report (line);
        };

        job.report ("Firing up photon generators...");
        job.report ("Calibrating " + config.pluginName + " control deck");
        job.report ("DSP payload type: " + getShellNames (job.context.pluginType).kind);

        if (! exporter.exportPlugin (config))
            return fail (job, "Compile export failed: " + getFriendlyExportError (exporter.lastError), errorText);

        BundleFiles files;
        files.addFolder (output.folder.getChildFile (getExportFileName (config.pluginName) + ".vst3"));
        return files.writeZip (job, getBundleName (info), zip, errorText);
    }
}

juce::File findWindowsShell (PluginType type, const ExportPlatform& platform)
{
    const auto installed = findInstalledShell (getShellNames (type), platform);
    return installed != juce::File() ? installed : findBuiltShell (getShellNames (type), platform);
}

bool exportWindowsVST3Plugin (const ExportJob& job, const juce::File& zip, const VantrelPluginInfo::Data& info,
                              juce::String& errorText)
{
    job.report ("Packing Windows VST3 capsule");

    if (const auto shell = findShellAndReport (job); shell != juce::File())
        return packShell (job, shell, zip, info, errorText);

    if (job.platform.isWindows)
    {
        job.report ("Prebuilt Windows capsule unavailable; trying native compile route");
        return packCompiled (job, zip, info, errorText);
    }

    job.report ("Skipping native Windows compile route on this platform.");
    return fail (job, noWindowsShellText, errorText);
}

bool exportVST3FromStandalone (const ExportJob& job, const juce::File& folder, const VantrelPluginInfo::Data& info,
                               juce::String& errorText)
{
    if (folder.createDirectory().failed())
        return fail (job, "Could not create output folder " + folder.getFullPathName(), errorText);

    const juce::TemporaryFile zip (".zip");
    auto error = "Failed to unzip VST3 bundle to " + folder.getFullPathName();

    if (! exportWindowsVST3Plugin (job, zip.getFile(), info, errorText))
        return false;

    if (removeExistingExportItem (folder.getChildFile (getBundleName (info)), getBundleName (info), error)
         && unpackZip (zip.getFile(), folder, job.shouldStop))
        return true;

    return fail (job, error, errorText);
}

bool installVST3ZipToDawFolder (const ExportJob& job, const juce::File& zip, Replacements& replacements, juce::File& installed,
                                juce::String& errorText)
{
    const TemporaryFolder unpacked;

    if (! zip.existsAsFile())
        errorText = "VST3 zip missing: " + zip.getFullPathName();
    else if (unpacked.folder.createDirectory().failed())
        errorText = "Could not create temporary install folder: " + unpacked.folder.getFullPathName();
    else if (! unpackZip (zip, unpacked.folder, job.shouldStop))
        errorText = "Could not unpack VST3 package for auto-install.";
    else if (const auto bundles = unpacked.folder.findChildFiles (juce::File::findDirectories, true, "*.vst3");
             bundles.isEmpty())
        errorText = "Could not find a .vst3 bundle inside the package.";
    else
        return installBundleToDawFolder (job, bundles[0], getExportFileName (job.context.pluginName) + ".vst3", replacements,
                                         installed, errorText);

    return false;
}
