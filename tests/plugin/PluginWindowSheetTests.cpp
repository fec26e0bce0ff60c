#include "library/templates/NewProjects.h"
#include "plugin/interface/PluginEditor.h"
#include "resources/DefaultAssets.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/Messages.h"
#include "tests/support/TestPictures.h"

/** Puts designed interfaces side by side, on the canvas and in the plug-in's window, for people to look at, and compares them. */
class PluginWindowSheetTests final : public juce::UnitTest
{
public:
    PluginWindowSheetTests() : UnitTest ("Designed interfaces in the plug-in", "plugin") {}

    void runTest() override
    {
        installDefaultAssets();

        beginTest ("the default project");
        compare (createGreenDefaultAppState(), "default");

        beginTest ("every kind of control, in panels, tabs and layer groups");
        compare (createEverything(), "everything");
    }

private:
    static juce::ValueTree createEverything()
    {
        CanvasFixture fixture;
        auto& canvas = fixture.canvas;

        const auto add = [&canvas] (NewControl what, int x, int y,
                                    std::initializer_list<std::pair<juce::Identifier, juce::var>> changes = {})
        {
            auto node = canvas.createControl (what, x, y);

            for (const auto& [property, value] : changes)
                node.setProperty (property, value, nullptr);

            return node;
        };

        const auto panel = add (NewControl::panelContainer, 10, 210),
                   closed = add (NewControl::panelContainer, 230, 210, { { IDs::visible, false } });
        const auto tabs = add (NewControl::tabbedContainer, 460, 210, { { IDs::h, 160 }, { IDs::activeTabIndex, 1 } });
        const auto getTab = [&] (int index) { return tabs.getChildWithName (IDs::TABS).getChild (index)[IDs::tabId]; };

        add (NewControl::knob, 30, 250, { { IDs::parentPanelId, panel[IDs::panelId] } });
        add (NewControl::knob, 250, 250, { { IDs::parentPanelId, closed[IDs::panelId] } });
        add (NewControl::knob, 480, 260, { { IDs::parentTabId, getTab (0) } });
        add (NewControl::fader, 540, 245, { { IDs::h, 120 }, { IDs::parentTabId, getTab (1) } });

        add (NewControl::knob, 10, 10, { { IDs::componentValue, 0.6 } });
        add (NewControl::knob, 80, 10, { { IDs::linkID, "Filter Cutoff" }, { IDs::componentValue, 0.3 } });
        add (NewControl::fader, 150, 10, { { IDs::componentValue, 0.5 } });
        add (NewControl::fader, 190, 10, { { IDs::faderImageName, "gone" }, { IDs::faderImagePath, "gone.png" } });
        add (NewControl::button, 240, 10);
        add (NewControl::checkbox, 290, 10);
        add (NewControl::button, 340, 10,
             { { IDs::onImageName, "gone" },
               { IDs::onImagePath, "gone.png" },
               { IDs::offImageName, "gone" },
               { IDs::offImagePath, "gone.png" } });
        add (NewControl::meter, 400, 10);
        add (NewControl::vuMeter, 470, 10);
        add (NewControl::midiMeter, 610, 10);
        add (NewControl::dropDown, 710, 70, { { IDs::linkID, "filterType" } });
        add (NewControl::vendorButton, 820, 10);
        add (NewControl::label, 610, 100, { { IDs::text, "Attack" } });
        add (NewControl::staticImage, 700, 110, { { IDs::w, 120 }, { IDs::h, 80 }, { IDs::hueSaturationOn, true },
                                                  { IDs::hue, 60 }, { IDs::saturation, 80 } });
        add (NewControl::analyzer, 10, 380);
        add (NewControl::visualEQ, 420, 380, { { "useOpenGL", false }, { "showSpectrum", false } });

        const auto setLayerOf = [&] (const juce::ValueTree& node, const juce::Identifier& property, const juce::var& value)
        {
            LayerTree::set (LayerTree (canvas.getGUIState()).findLayer (node[IDs::layerID]), property, value);
        };

        setLayerOf (add (NewControl::knob, 850, 60), IDs::opacity, 0.4);
        const auto hidden = add (NewControl::knob, 910, 60);

        canvas.createNewLayerGroup ("Hidden");
        const auto group = canvas.getLayerGroups()[0][IDs::layerGroupID].toString();
        canvas.setLayerGroupVisibility (group, false);
        canvas.moveLayerToGroup (canvas.getComponentLayerIndex (hidden[IDs::compIndex]), group);

        return fixture.project.createCopy();
    }

    void compare (const juce::ValueTree& project, const juce::String& sheetName)
    {
        CanvasFixture fixture (project);
        ExportedPluginProcessor plugin;
        fixture.canvas.meterLevelSource = [&plugin] (const juce::String&) { return plugin.outputLevelLeft.get(); };
        fixture.canvas.setPreviewModeOn (true);

        plugin.guiStateTree = project.getChildWithName (IDs::GUI).createCopy();

        for (auto* level : { &plugin.outputLevelLeft, &plugin.outputLevelRight })
            level->show (0.06f);

        ExportedPluginEditor editor (plugin);

        for (auto node : fixture.canvas.getControlNodes())
            if (node.hasType (IDs::KNOB) || node.hasType (IDs::FADER))
                if (const auto* shown = findSlider (editor, node); shown != nullptr)
                    node.setProperty (IDs::componentValue, shown->getValue(), nullptr); // the plug-in's sound decides

        runMessages (150); // meters ask for their level
        const auto designed = TestPictures::takeSnapshot (fixture.canvas), exported = TestPictures::takeSnapshot (editor);
        expect (designed.getBounds() == exported.getBounds(), exported.getBounds().toString());
        write (designed, exported, sheetName);

        for (const auto& node : fixture.canvas.getControlNodes())
        {
            const auto* control = fixture.canvas.findControl (node);
            const auto type = findControlKind (node)->type;

            // these aren't in the plug-in, show another sound or list other presets
            if (control == nullptr || type == ControlType::keyboard || type == ControlType::drumPad
                || type == ControlType::led || type == ControlType::browser || type == ControlType::visualEQ
                || (type == ControlType::dropDown && node[IDs::linkID] == "Preset Select"))
                continue;

            const auto area = control->getBounds().reduced (4); // the canvas frames what is linked
            const auto limit = type == ControlType::staticImage ? 6.0 : 3.0; // other controls lie on images
            expectLessThan (getDifference (designed.getClippedImage (area), exported.getClippedImage (area)), limit,
                            node.getType().toString() + " at " + area.toString());
        }
    }

    static const juce::Slider* findSlider (ExportedPluginEditor& editor, const juce::ValueTree& node)
    {
        for (const auto& control : editor.renderer.getControls())
            if (control.node.isEquivalentTo (node))
                return dynamic_cast<const juce::Slider*> (control.component.get());

        return nullptr;
    }

    /** Mean of all channels, 0 to 255. */
    static double getDifference (const juce::Image& first, const juce::Image& second)
    {
        double sum = 0.0;

        for (int y = 0; y < first.getHeight(); ++y)
        {
            for (int x = 0; x < first.getWidth(); ++x)
            {
                const auto a = first.getPixelAt (x, y), b = second.getPixelAt (x, y);
                sum += std::abs (a.getRed() - b.getRed()) + std::abs (a.getGreen() - b.getGreen()) + std::abs (a.getBlue() - b.getBlue());
            }
        }

        return sum / juce::jmax (1, 3 * first.getWidth() * first.getHeight());
    }

    void write (const juce::Image& designed, const juce::Image& exported, const juce::String& sheetName)
    {
        juce::Image sheet (juce::Image::RGB, designed.getWidth() + exported.getWidth() + 10, designed.getHeight(), true);

        {
            juce::Graphics g (sheet);
            g.drawImageAt (designed, 0, 0);
            g.drawImageAt (exported, designed.getWidth() + 10, 0);
        }

        const auto file = juce::File::getSpecialLocation (juce::File::currentExecutableFile)
                              .getSiblingFile ("plugin-" + sheetName + ".png");
        file.deleteFile();
        juce::FileOutputStream stream (file);
        expect (stream.openedOk() && juce::PNGImageFormat().writeImageToStream (sheet, stream), file.getFullPathName());
    }
};

static PluginWindowSheetTests pluginWindowSheetTests;
