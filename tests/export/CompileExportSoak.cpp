#include "export/ProcessRunner.h"
#include "library/templates/NewProjects.h"
#include "library/templates/TemplatePresets.h"
#include "tests/support/ExportRun.h"
#include "tests/support/InstalledPlugin.h"
#include "tests/support/Phrase.h"
#include "tests/support/ScopedHome.h"

/** Really compiles two plug-ins, which takes minutes. They stay in the build folder's compiled-exports; a program that
    VST3_VALIDATOR names is run on each. */
class CompileExportSoak final : public juce::UnitTest
{
public:
    CompileExportSoak() : UnitTest ("Compile export", "Soak") {}

    void runTest() override
    {
        testExport ("FX Plugin", juce::CharPointer_UTF8 ("My FX \xc3\xa9"));
        testExport ("Instrument (Sampler / Synth / Hybrid)", "Keys");
    }

private:
    void testExport (const juce::String& type, const juce::String& pluginName)
    {
        beginTest ("without a prebuilt plug-in, \"" + pluginName + "\" is compiled, installed and plays");

        const ScopedHome home;
        auto platform = ExportPlatform::getCurrent();
        const auto built = platform.getExecutableFolder();
        const auto folder = built.getSiblingFile ("compiled-exports"),
                   program = built.getSiblingFile ("without-templates");
        platform.application = program.getChildFile ("Vantrel");
        platform.configureTimeoutMs = platform.compileTimeoutMs = 3600000; // other runs may keep the machine busy
        folder.createDirectory();
        program.createDirectory();

        for (const auto* sources : { "CMake", "ExportTemplate", "Modules", "VantrelModule" })
            built.getChildFile (sources).createSymbolicLink (program.getChildFile (sources), true);

        auto project = createGreenDefaultAppState();
        applyProfessionalSynthPresetDefaults (project); // else there is nothing to play

        ExportManager manager ("user", platform);
        ExportRun run (manager);
        manager.beginExport (nullptr, project, {});
        expect (run.build (type, pluginName, "Nova \"Sound\"; #1 $<x>", folder));
        runMessagesUntil ([&] { return manager.getState() >= ExportState::finished; },
                          platform.configureTimeoutMs + platform.compileTimeoutMs);
        expectEquals (run.finish(), juce::String ("Export finished successfully!"), manager.getReport());
        expect (folder.findChildFiles (juce::File::findDirectories, false, "*_build").isEmpty());

        InstalledPlugin host (pluginName);
        expect (host.plugin != nullptr, host.error);

        if (host.plugin == nullptr)
            return;

        expect (host.description.isInstrument == type.startsWith ("Instrument"));
        expectGreaterThan (host.description.isInstrument
                               ? Phrase::play (*host.plugin, Phrase::create()).getMagnitude (0, Phrase::length)
                                                         : host.play (1.0).tone, 0.001f);
        expect (juce::rawToUniquePtr (host.plugin->createEditor()) != nullptr);

        const auto bundle = folder.getChildFile (pluginName + ".vst3");
        expect (bundle.getChildFile ("Contents/Resources/Licences.txt").existsAsFile());
        const auto module = bundle.findChildFiles (juce::File::findFiles, true, "*.so")[0].getFullPathName();
        const auto libraries = runProcess ({ "readelf", "-d", module }, 60000).output;

        for (const auto* unwanted : { "FLAC", "vorbis", "ogg", "jpeg", "asound", "fftw" })
            expect (! libraries.contains (unwanted), libraries);

        for (const auto& place : { home.folder, built.getParentDirectory() })
            expectEquals (runProcess ({ "grep", "-rlF", place.getFullPathName(), bundle.getFullPathName() },
                                      60000).output, juce::String());

        if (const auto validator = juce::SystemStats::getEnvironmentVariable ("VST3_VALIDATOR", {}); validator.isNotEmpty())
        {
            const auto result = runProcess ({ validator, bundle.getFullPathName() }, 900000);
            logMessage (result.output);
            expect (result.succeeded());
        }
    }
};

static CompileExportSoak compileExportSoak;
