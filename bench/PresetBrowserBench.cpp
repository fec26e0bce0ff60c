#include "bench/Bench.h"
#include "library/templates/ProfessionalTemplates.h"
#include "model/IDs.h"
#include "plugin/BundleFiles.h"
#include "plugin/interface/PluginEditor.h"
#include "resources/DefaultAssets.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"
#include "tests/support/Children.h"
#include "tests/support/ScopedHome.h"

namespace
{
    /** The open window of a plug-in made from the default template, and a user who has collected a thousand presets. */
    struct Collector
    {
        Collector()
        {
            installDefaultAssets();
            ensureProfessionalTemplates();
            const auto project = loadValueTree (FileUtil::getProjectTemplatesDirectory().getChildFile ("Default.vntrl"));
            plugin.guiStateTree = project.getChildWithName (IDs::GUI);
            plugin.applyPresetTree (project, 0, "SYSTEM", -1, -1, {});
            editor = std::make_unique<ExportedPluginEditor> (plugin);
            auto preset = plugin.getCurrentPresetState().createCopy();

            for (int i = 0; i < 1000; ++i)
            {
                const auto name = "Preset " + juce::String (i);
                const auto folder = getExportPresetRootFolder().getChildFile ("Category " + juce::String (i % 10));
                const auto file = folder.getChildFile ("General/" + name + ".fxpreset");
                preset.setProperty (IDs::presetName, name, nullptr)
                    .setProperty (IDs::presetTags, "warm, tag" + juce::String (i % 50), nullptr);
                file.getParentDirectory().createDirectory();
                file.replaceWithText (preset.toXmlString());
                file.setLastModificationTime (juce::Time::getCurrentTime() - juce::RelativeTime::days (1));
            }
        }

        void paint() const    { editor->createComponentSnapshot (editor->getLocalBounds()); }

        ScopedHome home;
        ExportedPluginProcessor plugin { createInstrumentSound() };
        std::unique_ptr<ExportedPluginEditor> editor;
    };

    /** Nothing has read the files before. */
    double openBrowser()
    {
        Collector user;
        user.paint();
        return Benchmark::milliseconds (1, [&] { user.editor->renderer.togglePresetBrowser(); user.paint(); });
    }

    /** With the interface built anew, its preset menu too, and everything drawn. */
    double clickFavourite()
    {
        Collector user;
        user.editor->renderer.togglePresetBrowser();
        findChild<BrowserList> (*user.editor, "Presets").selectRow (500);
        auto& toggle = findChild<juce::Button> (*user.editor, "Favorite");
        user.paint();

        return Benchmark::milliseconds (10, [&]
        {
            toggle.setToggleState (! toggle.getToggleState(), juce::sendNotificationSync);
            user.paint();
        });
    }

    Benchmark opening { "plugin/presets-1000", "ms", openBrowser };
    Benchmark clicking { "plugin/presets-1000-favourite", "ms", clickFavourite };
}
