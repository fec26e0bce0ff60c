/*
 * Moves controls on the designer canvas by property writes, mouse drags and arrow keys, and
 * compares their bounds before and after. Expected positions are worked out from the bounds noted
 * before the move, so a control that stays behind, or is moved twice, shows up as a difference.
 * Undo is checked through RUndoManager, whose history is reached by static calls and therefore
 * shared by the tests, while every scene or fixture is built anew. The last tests cover how far a
 * control can be pushed out and what a locked layer holds back.
 */
#include "services/RUndoManager.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/TestMouse.h"

/** What goes along when a control moves. */
struct CanvasMovementTests final : juce::UnitTest
{
    CanvasMovementTests() : UnitTest ("Designer canvas: moving", "designer") {}

    /** Everything that can move together: a panel with two members, a tabbed container inside it with one, and two free knobs. */
    struct Scene : CanvasFixture
    {
        // The member initialisers have already created the controls when this body runs, so their
        // ids exist and can be linked here. The knob goes on the second page of the tabs (child
        // 1), which makes it a member of a member of the panel.
        Scene()
        {
            memberA.setProperty (IDs::parentPanelId, panel[IDs::panelId], nullptr);
            tabs.setProperty (IDs::parentPanelId, panel[IDs::panelId], nullptr);
            memberOfTab.setProperty (IDs::parentTabId, tabs.getChildWithName (IDs::TABS).getChild (1)[IDs::tabId], nullptr);
            // Drops what building the scene may have recorded, so that an undo in a test can only
            // reach the test's own moves.
            RUndoManager::get()->clearUndoHistory();
        }

        juce::ValueTree panel = canvas.createPanelContainer (100, 100), memberA = canvas.createKnob (110, 150),
                        tabs = canvas.createTabbedContainer (120, 160), memberOfTab = canvas.createKnob (200, 200),
                        free = canvas.createKnob (500, 50), freeToo = canvas.createFader (600, 50);

        // Passing true adds to the selection, so calls build it up one after the other, in the
        // order given.
        void select (const std::vector<juce::ValueTree>& nodes)
        {
            for (const auto& node : nodes)
                canvas.selectComponent (node[IDs::compIndex], true);
        }
    };

    void runTest() override
    {
        testGroups();
        testDragging();
        testReach();
        testLocks();
    }

    void testGroups()
    {
        beginTest ("the selection and the members of containers go along exactly once, and undo takes all back");

        using Nodes = std::vector<juce::ValueTree Scene::*>;
        // Pointers to members let the table name controls before a Scene exists, as each case
        // builds its own. The order here also fixes the index under which the bounds are kept.
        const Nodes all { &Scene::panel, &Scene::memberA, &Scene::tabs, &Scene::memberOfTab, &Scene::free, &Scene::freeToo };

        struct Case { const char* what; Nodes selected; juce::ValueTree Scene::* dragged; Nodes moving; };

        // The dragged control decides what follows: memberA is not selected, so it moves alone
        // although two others are. In the cases with tabs and memberOfTab both selected, or panel
        // and memberA, a control has two reasons to follow and must still move by one distance
        // only.
        for (const auto& c : { Case { "a single control", { &Scene::free }, &Scene::free, { &Scene::free } },
                               Case { "an unselected control", { &Scene::free, &Scene::freeToo }, &Scene::memberA, { &Scene::memberA } },
                               Case { "a selection", { &Scene::free, &Scene::freeToo }, &Scene::free, { &Scene::free, &Scene::freeToo } },
                               Case { "a panel's first move", {}, &Scene::panel, { &Scene::panel, &Scene::memberA, &Scene::tabs, &Scene::memberOfTab } },
                               Case { "a container whose member is selected too", { &Scene::tabs, &Scene::memberOfTab }, &Scene::tabs, { &Scene::tabs, &Scene::memberOfTab } },
                               Case { "a panel within the selection", { &Scene::panel, &Scene::memberA, &Scene::free }, &Scene::free,
                                      { &Scene::panel, &Scene::memberA, &Scene::tabs, &Scene::memberOfTab, &Scene::free } },
                               Case { "a panel that leads the selection", { &Scene::panel, &Scene::freeToo }, &Scene::panel,
                                      { &Scene::panel, &Scene::memberA, &Scene::tabs, &Scene::memberOfTab, &Scene::freeToo } } })
        {
            Scene scene;
            std::vector<juce::Rectangle<int>> before;

            for (const auto node : all)
                before.push_back (getBounds (scene.*node));

            for (const auto node : c.selected)
                scene.select ({ scene.*node });

            // as a drag does: step by step, x before y
            RUndoManager::newTransaction ("Moving");

            // Three steps of 10 on each axis make 30. A control that followed both as selected and
            // as a member would end at 60.
            for (int step = 0; step < 3; ++step)
                for (const auto& property : { IDs::x, IDs::y })
                    (scene.*c.dragged).setProperty (property, (int) (scene.*c.dragged)[property] + 10, RUndoManager::get());

            // Controls outside c.moving are expected at distance 0, so the check also catches
            // those that move without cause. The index in the message is the position in all.
            const auto check = [&] (int distance)
            {
                for (size_t i = 0; i < all.size(); ++i)
                {
                    const auto moves = std::find (c.moving.begin(), c.moving.end(), all[i]) != c.moving.end();
                    expectEquals (getBounds (scene.*all[i]).toString(),
                                  (before[i] + juce::Point<int> (distance, distance) * (moves ? 1 : 0)).toString(),
                                  juce::String (c.what) + ", control " + juce::String (i));
                }

                expectEquals (findDisagreement (scene.canvas), juce::String(), c.what);
            };

            check (30);
            // The six writes share one transaction, so a single undo must bring back the dragged
            // control and its followers. The redo must again give 30, not more, even though
            // followers react to the dragged control's writes.
            RUndoManager::undoLast();
            check (0);
            RUndoManager::redoLast();
            check (30);
        }
    }

    void testDragging()
    {
        beginTest ("a drag of any kind of control takes the selection along, and one undo takes both back");

        for (int what = 0; what < (int) NewControl::numKinds; ++what)
        {
            // A new fixture for each kind keeps the other knob at 20, 20 and the selection empty
            // at the start.
            CanvasFixture f;
            const auto other = f.canvas.createKnob (20, 20), dragged = f.canvas.createControl ((NewControl) what, 200, 100);
            const auto before = getBounds (dragged);
            // Without snapping the offset of 30, 10 arrives exactly, whatever the grid.
            f.gui.setProperty (IDs::editorSnapToGrid, false, nullptr);

            f.canvas.selectComponent (dragged[IDs::compIndex], true);
            f.canvas.selectComponent (other[IDs::compIndex], true);
            TestMouse (f).drag (before.getCentre(), before.getCentre() + juce::Point<int> (30, 10));

            const auto kind = dragged.getType().toString();
            expectEquals (getBounds (dragged).toString(), (before + juce::Point<int> (30, 10)).toString(), kind);
            expectEquals (getBounds (other).toString(), juce::String ("50 30 54 54"), kind);

            // Has to be read before the undo, while the drag's transaction is still the current
            // one.
            expectEquals (RUndoManager::get()->getNumActionsInCurrentTransaction(), 1, kind + ": only the start and the end are recorded");

            RUndoManager::undoLast();
            expectEquals (getBounds (dragged).toString() + getBounds (other).toString(), before.toString() + "20 20 54 54", kind);
        }
    }

    void testReach()
    {
        beginTest ("whatever is dragged, some of each control stays in the interface, and the mouse picks it up again");

        // One drag past each side, and one past two sides at once, so that both axes are limited
        // together.
        const juce::Point<int> directions[] { { 3000, 0 }, { -3000, 0 }, { 0, 3000 }, { 0, -3000 }, { 3000, 3000 } };

        for (int what = 0; what < (int) NewControl::numKinds; ++what)
            for (const auto withOther : { false, true })
                for (const auto& direction : directions)
                {
                    CanvasFixture f;
                    f.gui.setProperty (IDs::editorSnapToGrid, false, nullptr);
                    const auto dragged = f.canvas.createControl ((NewControl) what, 200, 100), other = f.canvas.createKnob (20, 20);
                    f.canvas.selectComponent (dragged[IDs::compIndex], false);

                    if (withOther)
                        f.canvas.selectComponent (other[IDs::compIndex], true);

                    const auto before = getBounds (dragged);
                    TestMouse (f).drag (before.getCentre(), before.getCentre() + direction);

                    // Without withOther the second knob is not selected and should simply still be
                    // at 20, 20, which passes as well.
                    for (const auto& node : { dragged, other })
                    {
                        const auto inside = getBounds (node).getIntersection (f.canvas.getLocalBounds());
                        // An intersection without overlap is empty, so a control that has left the
                        // canvas fails with 0 by 0.
                        expect (inside.getWidth() >= 10 && inside.getHeight() >= 10,
                                node.getType().toString() + " " + getBounds (node).toString());
                    }

                    RUndoManager::undoLast();
                    expectEquals (getBounds (dragged).toString(), before.toString());
                }

        CanvasFixture f;
        TestMouse mouse (f);
        const auto left = f.canvas.createKnob (100, 100), right = f.canvas.createKnob (400, 100);
        f.canvas.selectAllComponents();

        // The knobs cover x from 100 to 154 and from 400 to 454, so the press hits neither, and
        // the drag has to take hold of the selection as a whole.
        mouse.press ({ 300, 120 }); // between them
        mouse.dragTo ({ -2000, 120 });
        // A knob is 54 wide, so at -44 its last 10 pixels are still inside.
        expectEquals ((int) left[IDs::x], -44);
        // The offset counts from the press, not from where the knobs were stopped: 310 - 300 and
        // 125 - 120 give 10 and 5, so left goes to 110, 105. Counted from the stop at -44, the way
        // back of 2310 would put it at 2266.
        mouse.dragTo ({ 310, 125 });
        mouse.release();
        expectEquals (getBounds (left).getPosition().toString() + ", " + getBounds (right).getPosition().toString(),
                      juce::String ("110, 105, 410, 105"), "they go where the mouse has gone");

        // From 105 to the limit of -44 is 149 pixels, so 200 presses get there even at one pixel
        // each.
        for (int i = 0; i < 200; ++i)
            f.canvas.keyPressed ({ juce::KeyPress::upKey, juce::ModifierKeys::shiftModifier, 0 });

        expectEquals ((int) left[IDs::y], -44);

        const auto panel = f.canvas.createPanelContainer (200, 200).setProperty (IDs::expanded, false, nullptr);
        f.canvas.selectComponent (panel[IDs::compIndex], false);

        for (int i = 0; i < 200; ++i)
            f.canvas.keyPressed ({ juce::KeyPress::upKey, juce::ModifierKeys::shiftModifier, 0 });

        // Being partly inside isn't enough for a folded panel: the point 5 pixels below the
        // canvas's top edge must hit the panel itself, or the mouse could not take hold of it
        // there.
        expect (f.canvas.getComponentAt ((int) panel[IDs::x] + 50, 5) == f.canvas.findControl (panel), "a folded panel's title bar");
    }

    void testLocks()
    {
        beginTest ("a control on a locked layer stays, unless the interface is being tried out");

        Scene scene;
        // Both are selected, so moving free would normally take freeToo along by 20.
        scene.select ({ scene.free, scene.freeToo });
        scene.gui.getChildWithName (IDs::LAYERS)
            .getChildWithProperty (IDs::layerID, scene.freeToo[IDs::layerID])
            .setProperty (IDs::layerLocked, true, nullptr);

        scene.free.setProperty (IDs::x, 520, nullptr);
        scene.freeToo.setProperty (IDs::y, 90, nullptr);
        expectEquals ((int) scene.free[IDs::x], 520);
        // Neither the move of free nor the direct write of y = 90 may show: the locked control
        // still reads 600, 50.
        expect (getBounds (scene.freeToo).getPosition() == juce::Point<int> (600, 50));
        expectEquals (findDisagreement (scene.canvas), juce::String());

        scene.canvas.setPreviewModeOn (true);
        // The same write that was undone above now holds, because preview mode lifts the lock.
        scene.freeToo.setProperty (IDs::y, 90, nullptr);
        expectEquals ((int) scene.freeToo[IDs::y], 90);
    }
};

// The base class constructor enters this object in JUCE's list of tests, which is how a runner
// finds it.
static CanvasMovementTests canvasMovementTests;
