/*
 * Runs the alignment toolbar's actions on a real canvas and checks positions, stacking order and
 * undo. Scene does the common work: it makes labels named by single letters, finds them again,
 * selects them in a given order, applies an action and reads the order back as a string, front
 * first. Its apply clears the undo history beforehand, so a test can tell that an action took a
 * single step by undoing once and finding nothing more to undo. Scenes are made afresh for each
 * case, but the undo manager is shared by them all.
 */
#include "designer/tools/arranging/AlignmentActions.h"
#include "services/RUndoManager.h"
#include "tests/support/CanvasFixture.h"

struct AlignmentTests final : juce::UnitTest
{
    AlignmentTests() : UnitTest ("Aligning and stacking", "tools") {}

    using Action = AlignmentToolbar;
    using Nodes = std::vector<juce::ValueTree>;

    struct Scene : CanvasFixture
    {
        // Selects the nodes one after the other, so their order in the list is the order of
        // selection. That matters for aligning, where the first node is the one the others follow.
        void apply (Action::ActionType action, const Nodes& selection)
        {
            RUndoManager::get()->clearUndoHistory(); // of making the controls
            canvas.selectComponent (0, false);

            for (const auto& node : selection)
                canvas.selectComponent (node[IDs::compIndex], true);

            applyAlignmentAction (canvas, action);
        }

        /** Labels named by these letters, from the front to the back, each on a layer of its own. */
        void addLabels (const juce::String& names)
        {
            // New labels go in front of older ones, so the last letter is made first: for "abcde",
            // e ends up at the back and a at the front.
            for (int i = names.length(); --i >= 0;)
                canvas.createLabel (0, 0).setProperty (IDs::text, names.substring (i, i + 1), nullptr);
        }

        Nodes find (const juce::String& names) const
        {
            Nodes nodes;

            // A letter that isn't there gives an invalid tree, and no letters give no nodes, which
            // testStacking uses for cases without a shared layer.
            for (int i = 0; i < names.length(); ++i)
                nodes.push_back (gui.getChildWithProperty (IDs::text, names.substring (i, i + 1)));

            return nodes;
        }

        /** As the canvas shows them. */
        juce::String getOrder() const
        {
            juce::String order;

            // JUCE lists children from back to front, so each text is put before those already
            // collected.
            for (auto* child : canvas.getChildren())
                if (auto* control = dynamic_cast<DesignControl*> (child))
                    order = control->getNode()[IDs::text].toString() + order;

            return order;
        }
    };

    void runTest() override
    {
        testPositions();
        testContainers();
        testStacking();
        testUndoAfterLayerEdits();
    }

    void testPositions()
    {
        beginTest ("controls line up with the first one selected, or spread out, in one undo step");

        struct Case { Action::ActionType across, down; std::vector<int> starts, lengths, expected; };

        // Right edges: 100 + 50 = 150, so a length of 30 starts at 120. Centres: half of 41 less
        // half of 20 is 10.5, which becomes 10. Spreading keeps the outer two and shares the free
        // space: from 0 to 66 with 50 covered, 16 are free, 4 per gap. With 18 free a gap is 4.5,
        // and each start is rounded by itself: 14.5 to 15, 29, 43.5 to 44. Where controls overlap
        // too much the gap is 0, so the last one moves, from 9 to 60. Two controls stay where they
        // are.
        for (const auto& c : { Case { Action::alignLeft, Action::alignTop, { 100, 7, 300 }, { 50, 30, 10 }, { 100, 100, 100 } },
                               Case { Action::alignRight, Action::alignBottom, { 100, 300 }, { 50, 30 }, { 100, 120 } },
                               Case { Action::alignCenterHorizontally, Action::alignCenterVertically, { 0, 90 }, { 41, 20 }, { 0, 10 } },
                               Case { Action::distributeHorizontally, Action::distributeVertically, { 40, 0, 15 }, { 10, 10, 10 }, { 40, 0, 20 } },
                               Case { Action::distributeHorizontally, Action::distributeVertically,
                                      { 0, 3, 7, 9, 56 }, { 10, 10, 10, 10, 10 }, { 0, 14, 28, 42, 56 } },
                               Case { Action::distributeHorizontally, Action::distributeVertically,
                                      { 0, 3, 7, 9, 58 }, { 10, 10, 10, 10, 10 }, { 0, 15, 29, 44, 58 } },
                               Case { Action::distributeHorizontally, Action::distributeVertically, { 0, 5, 9 }, { 30, 30, 30 }, { 0, 30, 60 } },
                               Case { Action::distributeHorizontally, Action::distributeVertically, { 0, 5 }, { 30, 30 }, { 0, 5 } } })
        {
            // The same numbers serve for both directions. The other coordinate, 33 from the start,
            // must not change.
            for (const auto& [action, start, length, other] :
                 { std::tuple { c.across, IDs::x, IDs::w, IDs::y }, { c.down, IDs::y, IDs::h, IDs::x } })
            {
                Scene scene;
                Nodes nodes;

                for (size_t i = 0; i < c.starts.size(); ++i)
                    nodes.push_back (scene.canvas.createKnob (33, 33)
                                         .setProperty (start, c.starts[i], nullptr)
                                         .setProperty (length, c.lengths[i], nullptr));

                scene.apply (action, nodes);

                for (size_t i = 0; i < nodes.size(); ++i)
                    expect ((int) nodes[i][start] == c.expected[i] && (int) nodes[i][other] == 33, Action::getActionName (action));

                // One undo has to bring back all the controls and leave the history empty.
                RUndoManager::undoLast();
                expect (! RUndoManager::get()->canUndo());

                for (size_t i = 0; i < nodes.size(); ++i)
                    expectEquals ((int) nodes[i][start], c.starts[i]);
            }
        }
    }

    void testContainers()
    {
        beginTest ("members go with their panel, unless they are aligned themselves");

        Scene scene;
        const auto reference = scene.canvas.createKnob (10, 10), outer = scene.canvas.createPanelContainer (300, 100);
        const auto on = [] (const juce::ValueTree& panel, juce::ValueTree node)
        {
            return node.setProperty (IDs::parentPanelId, panel[IDs::panelId], nullptr);
        };

        const auto inner = on (outer, scene.canvas.createPanelContainer (350, 140));
        const auto follower = on (inner, scene.canvas.createKnob (370, 180)), aligned = on (inner, scene.canvas.createKnob (430, 180));

        // The knob that follows moves with inner by 10 - 350 = -340, from 370 to 30. Adding
        // outer's own move of -290 would put it at -260, so a member may be carried only once. The
        // panels come last in the selection, after the knob aligned inside them, which must stay
        // at 10 when they move.
        scene.apply (Action::alignLeft, { reference, aligned, inner, outer });

        for (const auto& node : { reference, aligned, inner, outer })
            expectEquals ((int) node[IDs::x], 10);

        expectEquals ((int) follower[IDs::x], 30);
        expectEquals (findDisagreement (scene.canvas), juce::String());
    }

    void testStacking()
    {
        beginTest ("stacking keeps the selection and its own order, and is undone whole");

        struct Case { Action::ActionType action; const char* selected; const char* expected; const char* sharing = ""; };

        // Orders are read from front to back. "db" comes to the front as b, d: the stacking order
        // counts, not the order of selection. Going forward, c passes b and e passes d, while "ab"
        // is in front already and stays. In the last three cases b, c and d share a layer: c alone
        // leaves it, "bc" leaves d between a and e, and all three move together.
        for (const auto& c : { Case { Action::bringToFront, "db", "bdace" },
                               Case { Action::sendToBack, "ac", "bdeac" },
                               Case { Action::bringForward, "ce", "acbed" },
                               Case { Action::bringForward, "ab", "abcde" },
                               Case { Action::sendBackward, "ade", "bacde" },
                               Case { Action::bringToFront, "c", "cabde", "bcd" },
                               Case { Action::sendToBack, "bc", "adebc", "bcd" },
                               Case { Action::bringToFront, "bcd", "bcdae", "bcd" } })
        {
            Scene scene;
            scene.addLabels ("abcde");

            for (auto node : scene.find (c.sharing))
                node.setProperty (IDs::layerID, scene.find ("b")[0][IDs::layerID], nullptr);

            expectEquals (scene.getOrder(), juce::String ("abcde"));
            // Controls that leave a shared layer need another one to go to, so undo has to restore
            // the number of layers as well as the order.
            const auto numLayers = scene.canvas.getLayerCount();

            scene.apply (c.action, scene.find (c.selected));
            expectEquals (scene.getOrder(), juce::String (c.expected));
            expect ((int) scene.gui[IDs::selectedComp] > 0, "the inspector has lost its control");

            RUndoManager::undoLast();
            expectEquals (scene.getOrder(), juce::String ("abcde"));
            expect (scene.canvas.getLayerCount() == numLayers && ! RUndoManager::get()->canUndo());

            RUndoManager::redoLast();
            expectEquals (scene.getOrder(), juce::String (c.expected));
        }
    }

    void testUndoAfterLayerEdits()
    {
        beginTest ("undo gives back a layer's old place after what else happened to the layers");

        Scene scene;
        scene.addLabels ("abc");
        const auto layerOf = [&] (const char* controlName)
        {
            return scene.canvas.getComponentLayerIndex (scene.find (controlName)[0][IDs::compIndex]);
        };

        const auto numLayers = scene.canvas.getLayerCount();
        scene.apply (Action::bringToFront, scene.find ("bc"));
        const auto inFront = scene.getOrder();
        scene.canvas.createNewLayer ("New");
        // The new layer goes from the last place to the first, which shifts the others, so layerOf
        // looks up the place of c only afterwards. Undo can't rely on the layer numbers from the
        // time of the restacking.
        scene.canvas.reorderLayer (scene.canvas.getLayerCount() - 1, 0);
        scene.canvas.deleteLayer (layerOf ("c"));

        RUndoManager::undoLast();
        expectEquals (scene.getOrder(), inFront);
        // The second undo takes back the restacking itself; by then the layer called New has to be
        // gone too.
        RUndoManager::undoLast();
        expectEquals (scene.getOrder(), juce::String ("abc"));
        expectEquals (scene.canvas.getLayerCount(), numLayers);
    }
};

static AlignmentTests alignmentTests;
