#include "services/RUndoManager.h"
#include "tests/support/CanvasFixture.h"
#include "widgets/rows/UndoStep.h"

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
        testOwnLayers();
        testDamagedProject();
        testEarlierProject();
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
        beginTest ("what happens to layers is taken back and made again with all else, step by step");

        Scene scene;
        auto& canvas = scene.canvas;
        const auto getFirstNumber = [&scene] { return (int) scene.first[IDs::compIndex]; };

        const std::function<void()> edits[]
        {
            [&] { scene.drop (R"({ "source": "ComponentBrowser", "componentId": 1 })"); },
            [&] { canvas.reorderLayer (0, 2); },
            [&] { canvas.moveComponentToLayer (getFirstNumber(), 2); },
            [&] { canvas.createNewLayer ("Mine"); },
            [&] { canvas.createNewLayerGroup ("Header"); canvas.moveLayerToGroup (1, canvas.getLayerGroups()[0][IDs::layerGroupID]); },
            [&] { canvas.renameLayer (0, "Front"); canvas.setLayerLocked (1, true); canvas.setLayerVisibility (0, false); },
            [&] { canvas.deleteLayer (2); },
            [&] { canvas.removeControls ({ scene.first }); },
            [&] { canvas.deleteLayerGroup (canvas.getLayerGroups()[0][IDs::layerGroupID]); },
            [&] { canvas.removeControls (canvas.getControlNodes()); },
            [&] { scene.gui.removeAllChildren (RUndoManager::get()); },
            [&] { canvas.createKnob (50, 50); }
        };

        juce::StringArray states { scene.describe() };

        for (const auto& edit : edits)
        {
            const UndoStep step ("Edit");
            edit();
            states.add (scene.describe());
            expect (states[states.size() - 1] != states[states.size() - 2], juce::String (states.size()));
        }

        for (int i = states.size(); --i > 0;)
        {
            RUndoManager::undoLast();
            expectEquals (scene.describe(), states[i - 1], "undone " + juce::String (i));
            expectEquals (findDisagreement (canvas), juce::String());
        }

        for (int i = 1; i < states.size(); ++i)
        {
            RUndoManager::redoLast();
            expectEquals (scene.describe(), states[i], "redone " + juce::String (i));
            expectEquals (findDisagreement (canvas), juce::String());
        }
    }

    void testOwnLayers()
    {
        beginTest ("a layer that was made for a control goes with the last one on it, in the same step; the user's own stays");

        Scene scene;
        auto& canvas = scene.canvas;
        auto second = canvas.createKnob (100, 10);
        canvas.createNewLayer ("Mine");
        second.setProperty (IDs::layerID, scene.first[IDs::layerID], nullptr);
        scene.panel.setProperty (IDs::layerID, canvas.getLayerUuid (4), nullptr);
        RUndoManager::get()->clearUndoHistory();
        const auto before = scene.describe();

        struct Case { juce::ValueTree removed; int numLayers; };

        for (const auto& c : { Case { second, 5 }, Case { scene.first, 4 }, Case { scene.panel, 4 }, Case { scene.tabs, 3 } })
        {
            const UndoStep step ("Delete");
            canvas.removeControls ({ c.removed });
            expectEquals (canvas.getLayerCount(), c.numLayers);
        }

        for (int i = 0; i < 4; ++i)
            RUndoManager::undoLast();

        expectEquals (scene.describe(), before);
        expect (! RUndoManager::get()->canUndo());

        {
            const UndoStep step ("Move to Layer"); // the last one
            canvas.selectAllComponents();
            canvas.moveSelectedComponentsToLayer (4);
        }

        expectEquals (canvas.getLayerCount(), 3, "two were empty before");
        RUndoManager::undoLast();
        expectEquals (scene.describe(), before);

        beginTest ("another interface in this one's place has its own layers, and is no step of the user's");

        const auto other = scene.gui.createCopy().setProperty (IDs::activeLayerIndex, 2, nullptr);
        RUndoManager::get()->clearUndoHistory();
        scene.gui.copyPropertiesAndChildrenFrom (other, nullptr);
        expectEquals ((int) scene.gui[IDs::activeLayerIndex], 2);
        expect (scene.gui.getChildWithName (IDs::LAYERS).isEquivalentTo (other.getChildWithName (IDs::LAYERS)));
        expect (! RUndoManager::get()->canUndo());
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

    void testEarlierProject()
    {
        beginTest ("a project from before layers could be undone opens with all of them, empty ones and an empty second list included");

        const auto project = CanvasFixture::createProject();
        auto gui = project.getChildWithName (IDs::GUI);
        gui.copyPropertiesAndChildrenFrom (juce::ValueTree::fromXml (R"(
            <GUI guiW="1000" guiH="600" selectedComp="4" activeLayerIndex="2">
              <LAYERS>
                <LAYER layerName="Front" layerIndex="0" layerVisible="1" layerLocked="1" opacity="0.5" layerID="layer_a"/>
                <LAYERGROUP layerName="Group 1" layerVisible="0" layerLocked="0" opacity="1.0" layerGroupExpanded="0"
                            layerGroupID="layerGroup_a">
                  <LAYER layerName="Text" layerIndex="1" layerVisible="1" layerLocked="0" opacity="1.0" layerID="layer_b"/>
                </LAYERGROUP>
                <LAYER layerName="Left behind" layerIndex="2" layerVisible="1" layerLocked="0" opacity="1.0" layerID="layer_c"/>
              </LAYERS>
              <KNOB compIndex="2" knobIndex="0" x="10" y="10" w="54" h="54" layerID="layer_a"/>
              <KNOB compIndex="3" knobIndex="1" x="90" y="10" w="54" h="54"/>
              <LAYERS/>
              <LABEL compIndex="5" labelIndex="0" x="10" y="90" w="75" h="20" text="Text" layerID="layer_b"/>
            </GUI>)"), nullptr);
        const auto before = withoutNumbers (gui);

        CanvasFixture f { project };
        auto& canvas = f.canvas;
        const auto label = canvas.getControlNodes()[2];
        expect (withoutNumbers (f.gui).getChildWithName (IDs::LAYERS).isEquivalentTo (before.getChildWithName (IDs::LAYERS)));
        expect (canvas.getControlNodes()[0][IDs::layerID] == "layer_a" && ! canvas.findControl (label)->isVisible());
        expectEquals (findDisagreement (canvas), juce::String());

        const auto opened = withoutNumbers (f.gui);
        const std::function<void()> edits[] { [&] { canvas.deleteLayer (0); }, [&] { canvas.removeControls ({ label }); },
                                              [&] { canvas.createKnob (0, 0); } };

        for (const auto& edit : edits)
        {
            const UndoStep step ("Edit");
            edit();
        }

        expectEquals (canvas.getLayerCount(), 2, "what was left behind stays, the label's layer went with it");

        for (int i = 0; i < 3; ++i)
            RUndoManager::undoLast();

        expect (withoutNumbers (f.gui).isEquivalentTo (opened));
        expectEquals (findDisagreement (canvas), juce::String());
    }
};

static UndoneLayersTests undoneLayersTests;
