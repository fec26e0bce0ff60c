#include "bench/Bench.h"
#include "library/expansions/ExpansionManager.h"
#include "library/templates/ProfessionalTemplates.h"
#include "model/IDs.h"
#include "model/interface/InterfaceTree.h"
#include "projects/InterfaceAssets.h"
#include "resources/DefaultAssets.h"
#include "services/FileUtil.h"
#include "services/PictureFiles.h"
#include "services/TreeFiles.h"
#include "tests/support/TestBundle.h"

namespace
{
    /** Twenty knobs, each with a film strip of its own that is as large as the default one. */
    ExportContext createFilmStripProject (const juce::File& folder)
    {
        installDefaultAssets();
        auto strip = loadPicture (FileUtil::getImagesFile().getChildFile ("default_knob.png"));
        auto context = createContext ("Strips", "Acme");
        auto gui = context.projectState.getChildWithName (IDs::GUI);

        for (int i = 0; i < 20; ++i)
        {
            const auto file = folder.getChildFile ("strip" + juce::String (i) + ".png");
            strip.setPixelAt (i, 0, juce::Colours::red);
            juce::PNGImageFormat().writeImageToStream (strip, *file.createOutputStream());

            gui.appendChild (createKnobState (i, i + 1, 60 * (i % 10), 60 * (i / 10), 640, 360)
                                 .setProperty (IDs::stripImageName, file.getFileNameWithoutExtension(), nullptr)
                                 .setProperty (IDs::stripImagePath, file.getFullPathName(), nullptr), nullptr);
        }

        context.projectState = createSelfContainedCopy (context.projectState);
        return context;
    }

    /** A host that has one instance of that bundle. */
    struct Host
    {
        Host() : Host (createFilmStripProject) {}

        explicit Host (const std::function<ExportContext (const juce::File& folder)>& createProject)
            : bundle (home.folder, "Bundle", createProject (home.folder))
        {
            addInstance();
        }

        void addInstance()
        {
            juce::String error;

            if (instances.emplace_back (format.createInstanceFromDescription (description, 48000.0, 512, error)) == nullptr)
                std::abort();

            instances.back()->prepareToPlay (48000.0, 512);
        }

        const ScopedHome home;
        const TestBundle bundle;
        const juce::PluginDescription description = bundle.describe();
        juce::VST3PluginFormat format;
        std::vector<std::unique_ptr<juce::AudioPluginInstance>> instances;
    };

    constexpr int numFurther = 20;

    double measureTime()
    {
        Host host;
        return Benchmark::milliseconds (numFurther, [&] { host.addInstance(); });
    }

    /** Each pack with a banner of its own, as large as they get. */
    double measureTimeWithPacks()
    {
        Host host ([] (const juce::File& folder)
        {
            auto context = createFilmStripProject (folder);
            juce::Image banner (juce::Image::RGB, 1024, 512, false);
            juce::Random random (1);

            for (int y = 0; y < banner.getHeight(); ++y)
                for (int x = 0; x < banner.getWidth(); ++x)
                    banner.setPixelAt (x, y, juce::Colour ((juce::uint32) random.nextInt()).withAlpha (1.0f));

            ExpansionManager manager;
            manager.expansionsFolder = FileUtil::getPluginAppDataDir (context.companyName, context.pluginName).getChildFile ("Expansions");

            for (int i = 0; i < 30; ++i)
                manager.createExpansion ("Pack " + juce::String (i), {}, {}, {}, {}, {}, {})->saveBanner (banner);

            return context;
        });

        return Benchmark::milliseconds (numFurther, [&] { host.addInstance(); });
    }

    double measureMemory()
    {
        Host host;

        for (int i = 0; i < numFurther; ++i) // they use up what making the bundle has left free
            host.addInstance();

        const auto before = Benchmark::residentBytes();

        for (int i = 0; i < numFurther; ++i)
            host.addInstance();

        return (Benchmark::residentBytes() - before) / numFurther / 1.0e6;
    }

    /** Until the host has it. Its pictures may still be on their way. */
    double openFirstWindow (Host& host)
    {
        std::unique_ptr<juce::AudioProcessorEditor> editor;
        return Benchmark::milliseconds (1, [&] { editor.reset (host.instances.front()->createEditorIfNeeded()); });
    }

    double measureFirstWindow()
    {
        Host host;
        return openFirstWindow (host);
    }

    /** The slowest of the project templates. */
    double measureTemplates()
    {
        auto slowest = 0.0;

        for (const auto* name : { "Vantrel Synth Template", "Vantrel FX Showcase", "Vantrel EQ Mastering Showcase",
                                  "Vantrel Advanced EQ Lab", "Default" })
        {
            Host host ([name] (const juce::File&)
            {
                ensureProfessionalTemplates();
                return std::move (*ExportContext::createFor (loadValueTree (
                    FileUtil::getProjectTemplatesDirectory().getChildFile (name + juce::String (".vntrl")))));
            });

            slowest = juce::jmax (slowest, openFirstWindow (host));
        }

        return slowest;
    }

    Benchmark instance { "plugin/instance", "ms", measureTime, 3 };
    Benchmark instanceWithPacks { "plugin/instance-30-packs", "ms", measureTimeWithPacks, 3 };
    Benchmark memory { "plugin/instance-memory", "MB", measureMemory, 1 };
    Benchmark firstWindow { "plugin/first-window", "ms", measureFirstWindow, 3 };
    Benchmark templates { "plugin/first-template-window", "ms", measureTemplates, 3 };
}
