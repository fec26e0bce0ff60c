#include "export/installer/InstallerBuilder.h"

#include "export/ProcessRunner.h"
#include "export/installer/InstallerManifest.h"
#include "services/JsonText.h"
#include "services/TextDecoding.h"

juce::File InstallerBuilder::findScript (const ExportPlatform& platform)
{
    const juce::String path ("Scripts/installers/build_installer.py");
    auto candidates = platform.findInstalled (path);
    candidates.push_back (platform.getExecutableFolder().getSiblingFile ("Resources").getChildFile (path));

    const auto workingFolder = juce::File::getCurrentWorkingDirectory();
    const auto buildFolder = platform.application.getParentDirectory().getParentDirectory();

    if (buildFolder.getChildFile ("CMakeCache.txt").existsAsFile()
         && buildFolder.isAChildOf (workingFolder.getChildFile ("build")))
        candidates.push_back (workingFolder.getChildFile (path.toLowerCase()));

    const auto found = std::find_if (candidates.begin(), candidates.end(), [] (const auto& file)
    {
        return file.existsAsFile();
    });
    return found != candidates.end() ? *found : juce::File();
}

bool InstallerBuilder::run (const juce::String& system, bool compile, juce::String& output) const
{
    juce::StringArray command { platform.python, script.getFullPathName(), "--manifest", manifest.getFullPathName(),
                                "--platform", system, "--output-dir", outputFolder.getFullPathName() };

    if (compile)
        command.add ("--compile");

    const auto result = runProcess (command, platform.installerTimeoutMs, shouldStop);

    output = ! result.hasStarted ? startFailure
           : result.hasTimedOut  ? "Installer builder timed out.\n\n" + result.output.getLastCharacters (4000)
                                 : result.output;
    return result.succeeded();
}

juce::File InstallerBuilder::getProduct (const char* ending) const
{
    return outputFolder.getChildFile (parseJson (loadText (manifest))[InstallerManifest::installerNameKey].toString() + ending);
}

InstallerOutcome buildPluginInstallers (const ExportJob& job, const juce::File& manifest, Replacements& replacements)
{
    const auto& context = job.context;
    const auto folder = context.outputDirectory.getChildFile ("Installers"), fresh = folder.getSiblingFile (".Installers.new");
    const juce::ScopeGuard removeFresh { [&fresh] { fresh.deleteRecursively(); } };
    const InstallerBuilder builder { job.platform, InstallerBuilder::findScript (job.platform), manifest, fresh,
                                     job.shouldStop };

    if (builder.script == juce::File())
        return { false, "Plugin installer manifest was created, but the installer builder script is not installed." };

    if (const auto result = folder.createDirectory(); result.failed())
        return { false, "Could not create plugin installer output folder: " + folder.getFullPathName() + "\n"
                 + result.getErrorMessage() };

    juce::StringArray lines;
    juce::String output, ignored;

    const auto addProduct = [&] (const char* ending, const char* asFile, const char* asFolder)
    {
        for (const auto& item : fresh.findChildFiles (juce::File::findFilesAndDirectories, false))
            if (juce::String error; ! replacements.put (item, folder.getChildFile (item.getFileName()), error))
                job.warn ("Warning: " + error);

        const auto file = folder.getChildFile (builder.getProduct (ending).getFileName());
        lines.add (file.exists() ? asFile + file.getFullPathName() : asFolder + folder.getFullPathName());
    };

    if (context.exportMac)
    {
        if (! job.platform.isMac)
            lines.add ("macOS pkg not built on this platform.");
        else if (builder.run ("macos", false, output))
            addProduct ("-macOS.pkg", "macOS pkg: ", "macOS pkg created in: ");
        else
            return { false, "macOS plugin installer build failed:\n" + output };
    }

    if (context.exportWindows)
    {
        if (! job.platform.isWindows)
        {
            lines.add ("Windows .exe installer must be built from Vantrel on Windows with Inno Setup 6 installed.");
        }
        else if (builder.run ("windows", true, output))
        {
            addProduct ("-Windows-Setup.exe", "Windows exe: ", "Windows installer created in: ");
        }
        else if (! job.shouldStop() && builder.run ("windows", false, ignored))
        {
            job.report (output.trim()); // Inno Setup may be there, and have had another reason
            addProduct (".iss", "Windows setup script: ", "Windows setup script: ");
            lines.add ("Windows .exe was not compiled. Install Inno Setup 6 and export again to create the "
                       "buyer-ready .exe.");
        }
        else
        {
            return { false, "Windows plugin installer build failed:\n" + output };
        }
    }

    if (lines.isEmpty())
        return { false, "No plugin installer was built for the selected export platforms." };

    return { true, "Plugin installer output:\n  " + lines.joinIntoString ("\n  ") };
}
