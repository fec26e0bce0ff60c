#include "services/RUndoManager.h"
#include "tests/support/CanvasFixture.h"

/** What the user adds is one undo step, and whatever undo and redo bring back finds its layer. */
struct UndoneLayersTests final : juce::UnitTest
{
    UndoneLayersTests() : UnitTest ("Designer: undoing new controls and their layers", "designer") {}

    struct Scene : CanvasFixture
    {
        Scene()    { RUndoManager::get()->clearUndoHistory(); }

        juce::ValueTree first = canvas.createKnob (10, 10), panel = canvas.createPanelContainer (300, 300),
                        tabs = canvas.createTabbedContainer (500, 10);

        void drop (const juce::String& json)    { canvas.itemDropped ({ juce::JSON::parse (json), nullptr, { 100, 200 } }); }

        /** All there is, with the layers from the front to the back. */
        juce::String describe() const
        {
            juce::StringArray lines { withoutNumbers (gui).toXmlString() };

            for (int i = 0; i < canvas.getLayerCount(); ++i)
                lines.add (canvas.getLayerUuid (i) + " " + canvas.getLayerName (i));

            return lines.joinIntoString ("\n");
        }
    };

    void runTest() override
    {
        testSteps();
        testLayersOfOthers();
        testDamagedProject();
    }

    void testSteps()
    {
        beginTest ("one gesture that adds controls is one undo step, their layers included");

        struct Case { const char* what; std::function<void (Scene&)> add; };

        for (const auto& c : { Case { "a control", [] (Scene& s)    { s.drop (R"({ "source": "ComponentBrowser", "componentId": 1 })"); } },
                               Case { "a control on a panel", [] (Scene& s)    { s.canvas.addAssetToPanel (s.panel[IDs::panelId], 1, 310, 350); } },
                               Case { "a control on a tab", [] (Scene& s)    { s.canvas.addComponentToTab (s.tabs[IDs::compIndex], 0, 1); } },
                               Case { "an effect's value", [] (Scene& s)    { s.drop (R"({ "source": "FXComponentBrowser", "linkedParameter": "reverbMix", "name": "Mix" })"); } },
                               Case { "an effect", [] (Scene& s)    { s.drop (R"({ "source": "FXModuleBrowser", "moduleId": "Delay", "components": ["delayMix", "delayTimeMSec"] })"); } },
                               Case { "a font", [] (Scene& s)    { s.drop (R"({ "source": "AssetBrowser", "assetKind": "Font", "fontName": "Any" })"); } },
                               Case { "duplicates", [] (Scene& s)    { s.canvas.selectAllComponents(); s.canvas.duplicateSelectedComponents(); } },
                               Case { "copies", [] (Scene& s)    { s.canvas.selectAllComponents(); s.canvas.copySelectedComponents(); s.canvas.pasteComponents (5, 5); } } })
        {
            Scene scene;
            RUndoManager::newTransaction ("Background");
            scene.gui.setProperty (IDs::bgColor, "ff123456", RUndoManager::get());

            const auto before = scene.describe();
            c.add (scene);
            const auto after = scene.describe();
            expect (after != before, c.what);

            for (int round = 0; round < 2; ++round)
            {
                RUndoManager::undoLast();
                expectEquals (scene.describe(), before, c.what);
                RUndoManager::redoLast();
                expectEquals (scene.describe(), after, c.what);
                expectEquals (findDisagreement (scene.canvas), juce::String(), c.what);
            }
        }
    }

    void testLayersOfOthers()
    {
        beginTest ("layers that were moved, filled or deleted since are found again");

        Scene scene;
        auto& canvas = scene.canvas;
        scene.drop (R"({ "source": "ComponentBrowser", "componentId": 1 })");
        const auto id = canvas.getLayerUuid (0);

        canvas.reorderLayer (0, 2);
        scene.first.setProperty (IDs::layerID, id, nullptr);
        RUndoManager::undoLast();
        expect (canvas.getComponentLayerIndex (scene.first[IDs::compIndex]) >= 0, "another control lies on it");

        canvas.renameLayer (canvas.getComponentLayerIndex (scene.first[IDs::compIndex]), "Mine");
        canvas.selectComponent (scene.first[IDs::compIndex], false);
        canvas.deleteSelectedComponents();

        for (int i = canvas.getLayerCount(); --i >= 0;)
            canvas.deleteLayer (i);

        RUndoManager::undoLast();
        expectEquals (findDisagreement (canvas), juce::String());
        expectEquals (canvas.getLayerName (canvas.getComponentLayerIndex (scene.first[IDs::compIndex])), juce::String ("Mine"));
    }

    void testDamagedProject()
    {
        beginTest ("controls whose layers are gone from a project get them again, in the order in which they lie");

        auto project = CanvasFixture::createProject();

        {
            GUIView canvas { project, nullptr };
            canvas.createKnob (0, 0);
            canvas.createKnob (10, 0);
            canvas.createLabel (20, 0).setProperty (IDs::layerID, canvas.getLayerUuid (1), nullptr);
        }

        project.getChildWithName (IDs::GUI).getChildWithName (IDs::LAYERS).removeAllChildren (nullptr);

        CanvasFixture opened { project };
        expectEquals (findDisagreement (opened.canvas), juce::String());
        expectEquals (opened.canvas.getLayerCount(), 2);
        const auto nodes = opened.canvas.getControlNodes();
        expect (opened.canvas.getComponentLayerIndex (nodes[1][IDs::compIndex]) == 0 && nodes[1][IDs::layerID] == nodes[2][IDs::layerID]);
    }
};

static UndoneLayersTests undoneLayersTests;
