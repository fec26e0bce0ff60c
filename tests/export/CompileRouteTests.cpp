#include "export/ProcessRunner.h"
#include "export/compile/BuildProgress.h"
#include "export/compile/CMakeScript.h"
#include "tests/export/FakeSystem.h"
#include "tests/support/ExportRun.h"
#include "tests/support/SampledProject.h"

/** With a stand-in for cmake; the real build is one of the long runs. */
class CompileRouteTests final : public juce::UnitTest
{
public:
    CompileRouteTests() : UnitTest ("Compile route", "export") {}

    void runTest() override
    {
        testFallback();
        testScript();
        testFailures();
        testProgress();
    }

private:
    static CompileExporter::ExportConfig createConfig (const FakeSystem& system)
    {
        CompileExporter::ExportConfig config;
        config.pluginName = "Echo";
        config.outputDirectory = system.home.folder.getChildFile ("out");
        config.projectState = createSampledProject();
        return config;
    }

    void testFallback()
    {
        const juce::String pluginName (juce::CharPointer_UTF8 ("My FX \xc3\xa9"));

        struct Case { const char* system; juce::String module; };

        for (const auto& c : { Case { "Linux", "MacOS/" + pluginName + ".so" }, Case { "macOS", "MacOS/" + pluginName },
                               Case { "Windows", "x86_64-win/" + pluginName + ".vst3" } })
        {
            beginTest (juce::String ("without a template the plug-in is compiled, renamed, filled and installed on ")
                       + c.system);

            FakeSystem system (c.system[0] != 'W');
            system.platform.isMac = c.system[0] == 'm';
            system.addCompiler();
            const auto theirs = system.home.createFile ("out/My_FX___build/notes.txt"),
                       folder = system.home.folder.getChildFile ("out");
            const auto sample = writeNoise (system.home, "C3.wav", 100);

            ExportManager manager ("user", system.platform);
            ExportRun run (manager);
            manager.beginExport (nullptr, createSampledProject ({ sample }), {});
            expect (run.build ("Instrument (Sampler / Synth / Hybrid)", pluginName, "Acme", folder));
            expectEquals (run.finish(), juce::String (system.platform.isLinux() ? ExportRun::succeeded : ExportRun::succeededWithWarnings),
                          manager.getReport());

            const auto contents = system.platform.vst3Folders[0].getChildFile (pluginName + ".vst3/Contents");
            expectEquals (contents.getChildFile (c.module).loadFileAsString(), juce::String ("code"));
            const auto samples = contents.getChildFile ("Resources/Samples").findChildFiles (juce::File::findFiles, false, "C3_*.wav");
            expect (samples.size() == 1 && samples[0].hasIdenticalContentTo (sample));
            expectEquals (juce::JSON::parse (contents.getChildFile ("Resources/moduleinfo.json"))["Name"].toString(),
                          pluginName);
            expect (system.platform.audioUnitFolder.getChildFile (pluginName
                                                                  + ".component/Contents/Resources/GUIState.xml").exists()
                        == system.platform.isMac);

            expect (theirs.exists()
                        && folder.findChildFiles (juce::File::findDirectories, false, "*_build*").size() == 1);
            expect (system.getToolCalls()[0].contains (system.platform.isWindows ? "-G Visual Studio 17 2022 -A x64"
                                                                                 : "-DCMAKE_BUILD_TYPE=Release"));

            const auto project = system.home.folder.getChildFile ("project");
            expect (project.getChildFile ("Source/PluginProcessor.cpp").exists());
            expect (project.getChildFile ("CMakeLists.txt").loadFileAsString().contains ("IS_SYNTH TRUE"));
            expect (! project.getChildFile ("Resources/PluginState.xml")
                          .loadFileAsString()
                          .contains (system.home.folder.getFullPathName()));
        }
    }

    void testScript()
    {
        beginTest ("CMake reads every name and path in the script as the one argument that it is");

        FakeSystem system (true);
        const auto odd = system.home.folder.getChildFile ("a b (1) #${x}\"");
        system.platform.application = odd.getChildFile ("Vantrel.app");

        for (const auto* file : { "Modules/JUCE/CMakeLists.txt", "VantrelModule/CMakeLists.txt" })
            system.home.createFile (odd.getChildFile (file).getFullPathName());

        auto config = createConfig (system);
        config.pluginName = "a\") message(FATAL_ERROR $<x>;";
        config.pluginCode = "a) #";

        // The real cmake, with commands that only print what they get.
        juce::String script;

        for (const auto* command : { "project", "include", "add_subdirectory", "juce_add_plugin",
                                     "juce_generate_juce_header", "target_sources",
                                     "target_include_directories", "target_compile_definitions", "target_link_libraries",
                                     "target_compile_options" })
            script << "function(" << command << ")\n"
                      "foreach(argument IN LISTS ARGV)\nmessage(\"[${argument}]\")\nendforeach()\nendfunction()\n";

        script << createCMakeScript (config, CompileSources (system.platform), system.platform);
        const auto file = system.home.createFile ("script.cmake", script);
        const auto result = runProcess ({ "cmake", "-P", file.getFullPathName() }, 60000);
        expect (result.succeeded(), result.output);

        for (const auto& argument : { odd.getFullPathName() + "/VantrelModule/GUI",
                                      odd.getFullPathName() + "/CMake/ApplyVantrelJucePatches.cmake",
                                      juce::String ("PLUGIN_CODE]\n[a___]\n[FORMATS"),
                                      juce::String ("Instrument]\n[Synth"),
                                      juce::String ("VANTREL_PLUGIN_NAME=\"a\\042\\051\\040message\\050FATAL_ERROR\\040\\044\\074x\\076\\073\"") })
            expect (result.output.contains ("[" + argument + "]"), argument + " in " + result.output);

        for (const auto& [pluginName, target] : { std::pair { "Echo", "Echo" }, { "Echo!", "Echo_" }, { "test", "Plugin_test" },
                                            { "\xd0\xad\xd1\x85\xd0\xbe", "Plugin____" } })
            expectEquals (getCMakeTargetName (juce::String::fromUTF8 (pluginName)), juce::String (target));
    }

    void testFailures()
    {
        beginTest ("each step's failure has its text, and an optional one is a warning");

        struct Case { const char *script, *words; bool succeeds = false; };

        for (const auto& c : { Case { "[ $1 = -S ] && { yes | head -c 200000; echo no compiler; exit 1; }",
                                      "y\nno compiler" },
                               Case { "[ $1 = -S ] && sleep 600", "CMake configure timed out" },
                               Case { "[ $1 = -S ] || { echo oops; exit 2; }",
                                      "CMake build failed for target Echo_VST3:\noops" },
                               Case { "exit 0", "Built VST3 not found" },
                               Case { "[ \"$6\" = Echo_AU ] && exit 1", "Optional build target Echo_AU failed", true },
                               Case { "touch \"$HOME/Library\"", "Plugin is still exported to:", true } })
        {
            FakeSystem system (true);
            system.addCompiler (c.script);

            if (juce::String (c.script).contains ("sleep"))
                system.platform.configureTimeoutMs = 100;

            ExportContext context;
            const auto job = system.createJob (context);
            CompileExporter exporter (job);
            expect (exporter.exportPlugin (createConfig (system)) == c.succeeds, c.words);

            const auto text = c.succeeds ? exporter.exportWarnings : exporter.lastError;
            expect (text.contains (c.words) && text.length() < 2100 && system.log.getText().contains (c.words), text);
            expect (system.home.folder.getChildFile ("out/Echo_build").exists() != c.succeeds, c.words);
            expect (system.home.folder.getChildFile ("out/Echo_build/build").exists() == text.contains ("timed out"),
                    "only a build that goes on next time stays");
        }

        for (const auto& [error, advice] : { std::pair { "CMake build failed for target Echo_VST3:\noops", "install Vantrel again" },
                                             { "CMake build failed for target Echo_VST3:\nNo space left on device\nx.o",
                                               "The disk got full" } })
            expect (getFriendlyExportError (error).contains (advice), error);

        beginTest ("a build that runs out of time says so, and the next export goes on with what is compiled");

        {
            FakeSystem slow (true);
            slow.addCompiler ("[ $1 = -S ] || sleep 600; touch \"$4/compiled\"");
            slow.platform.compileTimeoutMs = 200;
            ExportContext context;
            const auto job = slow.createJob (context);
            CompileExporter exporter (job);
            expect (! exporter.exportPlugin (createConfig (slow)));
            expect (getFriendlyExportError (exporter.lastError).startsWith ("CMake build timed out (>20 minutes)"), exporter.lastError);

            slow.addCompiler ("[ $1 = -S ] || [ -e \"$2/compiled\" ] || exit 1");
            slow.platform.compileTimeoutMs = 60000;
            expect (exporter.exportPlugin (createConfig (slow)), exporter.lastError);
        }

        beginTest ("a slow build, and what prepares it, has all the time it needs as long as it prints lines or writes files");

        for (const auto* steps : { "[ $1 = -S ] || for i in 1 2 3 4 5 6 7 8; do echo x; sleep 0.2; done",
                                   "[ $1 = -S ] || for i in 1 2 3 4 5 6 7 8; do touch \"$2/x\"; sleep 0.2; done",
                                   "[ $1 = -S ] && for i in 1 2 3 4 5 6 7 8; do touch \"$4/x\"; sleep 0.2; done; true" })
        {
            FakeSystem slow (true);
            slow.addCompiler (steps);
            slow.platform.configureTimeoutMs = slow.platform.compileTimeoutMs = 1000;
            ExportContext context;
            const auto job = slow.createJob (context);
            CompileExporter exporter (job);
            expect (exporter.exportPlugin (createConfig (slow)), exporter.lastError);
        }

        beginTest ("a stop ends the copying or the compiler, and leaves neither project nor plug-in");

        for (const auto progress : { 0.3f, 0.6f + 0.4f * 0.17f }) // the latter by what the compiler has printed so far
        {
            FakeSystem system (true);
            system.addCompiler ("[ $1 = -S ] || { echo '[ 40%] Building'; sleep 600; }");
            ExportContext context;
            auto job = system.createJob (context);
            CompileExporter exporter (job);
            job.shouldStop = [&] { return exporter.progress > progress - 0.01f; };

            auto config = createConfig (system);
            config.sampleFiles = { writeNoise (system.home, "C3.wav", 100) };
            expect (! exporter.exportPlugin (config));
            expectWithinAbsoluteError (exporter.progress, progress, 1.0e-4f);
            expectEquals (config.outputDirectory.getNumberOfChildFiles (juce::File::findFilesAndDirectories), 0);
        }
    }

    void testProgress()
    {
        beginTest ("percentages are read from the compiler's lines, and steps are told in the export's own words");

        for (const auto& [line, fraction] : { std::pair { "[ 42%] Linking", 0.42f }, { "250%", 1.0f }, { "a%", -1.0f },
                                              { "12", -1.0f } })
            expectWithinAbsoluteError (readPercentage (line).value_or (-1.0f), fraction, 1.0e-6f, line);

        struct Case { float progress; const char *step, *phrase; };

        for (const auto& c : { Case { 0.67f, "Building X", "Firing up" }, Case { 0.75f, "Building X", "Teaching knobs" },
                               Case { 0.7f, "Building CMakeFiles/x.o", "Aligning" },
                               Case { 0.2f, "Generating CMakeLists.txt...", "Writing the star" },
                               Case { 2.0f, "Building", "Launch sequence" }, Case { 0.5f, "?", "Running final" } })
            expect (getProgressPhrase (c.progress, c.step).startsWith (c.phrase), c.step);
    }
};

static CompileRouteTests compileRouteTests;
