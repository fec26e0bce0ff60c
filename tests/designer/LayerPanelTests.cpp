/*
 * Clicks, drags and types in the list of layers and checks what becomes of the canvas, the tree
 * and the list itself. Scene supplies three controls on three layers and turns rows and distances
 * into points for the CanvasUser. Each test builds scenes of its own, except the last, which needs
 * a canvas it can destroy before the list. Between a gesture and the next look at the list the
 * tests run messages, which gives the list time to catch up.
 */
#include "designer/layers/LayerPanelContent.h"
#include "services/RUndoManager.h"
#include "tests/designer/DockFixture.h"
#include "tests/support/CanvasUser.h"
#include "tests/support/Messages.h"

/** The list of layers, used with the mouse, and the canvas that follows it. */
struct LayerPanelTests final : juce::UnitTest
{
    LayerPanelTests() : UnitTest ("Layer panel", "designer") {}

    // Two knobs and a label, with their layers in the order Knob 1, Knob 2, Label 1. Rows and
    // layer indices are the same until a group adds its own row.
    struct Scene : DockFixture
    {
        Scene()
        {
            // New controls come with their layer on top, so the list starts as Label 1, Knob 2,
            // Knob 1. The first call makes it Knob 1, Label 1, Knob 2, and the second swaps the
            // last two.
            canvas.reorderLayer (2, 0); // the oldest first
            canvas.reorderLayer (2, 1);
            runMessages (20);
        }

        // A row is 30 pixels high. Group headings count as rows, and the layers inside a collapsed
        // group don't.
        int getNumRows()    { return content.getHeight() / 30; }

        /** The layers' names from top to bottom. */
        juce::String getOrder() const
        {
            juce::StringArray names;

            for (int i = 0; i < canvas.getLayerCount(); ++i)
                names.add (canvas.getLayerName (i));

            return names.joinIntoString (" ");
        }

        /** One of the buttons above the list, by its distance from the right. */
        juce::Point<int> atButton (int x)
        {
            // Measured from the list's parent, because the list itself moves when it scrolls. The
            // -15 lies above the parent's top edge, where the buttons are.
            return getLocalPoint (content.getParentComponent(), juce::Point<int> (content.getWidth() - x, -15));
        }

        /** A part of a row, by its distance from the left of the list, or from its right when negative. */
        juce::Point<int> at (int row, int x)
        {
            // Hits the middle of the row's height: row 2 gives 30 * 2 + 15 = 75.
            return getLocalPoint (&content, juce::Point<int> (x < 0 ? content.getWidth() + x : x, 30 * row + 15));
        }

        // Initialised before the constructor's body runs, and in this order, which the reordering
        // there relies on.
        juce::ValueTree a = canvas.createKnob (0, 0), b = canvas.createKnob (100, 0), c = canvas.createLabel (200, 0);
        // The base class has already built the manager, so the list can be found in it.
        LayerPanelContent& content = *find<LayerPanelContent> (manager);
    };

    // Distances from the left of a row, for at(). The opacity is reached from the right instead,
    // with negative values.
    static constexpr int arrow = 31, eye = 52, lock = 76, name = 120;

    void runTest() override
    {
        // Where windows can't be opened nothing is tested, and that doesn't count as a failure.
        if (! TestPictures::canOpenWindows())
            return;

        testLayers();
        testGroups();
        testSelection();
        testUndo();
        testScrolling();
        testOtherProject();
    }

    void testLayers()
    {
        beginTest ("layers hide, lock, fade, move and get names, and the canvas follows");

        Scene s;
        CanvasUser user (s);
        // Runs messages after the click, so that the next line sees its effect.
        const auto click = [&] (juce::Point<int> position)    { user.mouse.click (position); runMessages (20); };

        click (s.at (0, eye));
        expect (! s.canvas.findControl (s.a)->isVisible() && s.canvas.findControl (s.b)->isVisible());
        click (s.at (0, eye));
        expect (s.canvas.findControl (s.a)->isVisible());

        // Row 1 belongs to b, so the drag of 100 pixels down must leave it at (100, 0).
        click (s.at (1, lock));
        user.mouse.drag (getCentre (s.b), getCentre (s.b) + juce::Point<int> (0, 100));
        expect (getBounds (s.b).getPosition() == juce::Point<int> (100, 0), "a locked one can't be dragged");

        // From 45 to 27 pixels before the right edge sets about half opacity; the tolerance allows
        // for whole pixels.
        user.mouse.drag (s.at (2, -45), s.at (2, -27));
        expectWithinAbsoluteError (s.canvas.findControl (s.c)->getAlpha(), 0.5f, 0.03f);
        // Ends far to the left and even in another row, yet the slider keeps the mouse and stops
        // at 0.
        user.mouse.drag (s.at (2, -27), s.at (0, 10));
        expectWithinAbsoluteError (s.canvas.findControl (s.c)->getAlpha(), 0.0f, 0.001f, "past its end");

        expectEquals (s.getOrder(), juce::String ("Knob 1 Knob 2 Label 1"));
        user.mouse.drag (s.at (2, name), s.at (0, name));
        runMessages (20);
        expectEquals (s.getOrder(), juce::String ("Label 1 Knob 1 Knob 2"));
        // JUCE draws the last child in front, so layer 0 must have its control at the end of the
        // children.
        expect (s.canvas.getChildren().getLast() == s.canvas.findControl (s.c), "the first layer lies in front");

        user.mouse.doubleClick (s.at (0, name));
        expect (DockFixture::answer ("Front"));
        expectEquals (s.getOrder(), juce::String ("Front Knob 1 Knob 2"));
        expectEquals (s.c[IDs::text].toString(), juce::String ("Front"), "a label says its layer's name");

        // Puts a second label on the layer of the first. setProperty returns the tree it changed,
        // so caption is the new label's node.
        const auto caption = s.canvas.createLabel (300, 0).setProperty (IDs::layerID, s.c[IDs::layerID], nullptr);
        // The new label brought a layer at the top, which is empty now that the label has moved to
        // the other one.
        s.canvas.deleteLayer (0); // the caption's own
        runMessages (20);
        user.mouse.doubleClick (s.at (0, name));
        expect (DockFixture::answer ("Captions"));
        expectEquals (s.getOrder(), juce::String ("Captions Knob 1 Knob 2"));
        expect (s.c[IDs::text] == "Front" && caption[IDs::text] == "Label", "but not when there are several");

        // The eye takes both clicks, hiding the knob and showing it again, so it ends up visible
        // and no dialog opens.
        user.mouse.doubleClick (s.at (1, eye));
        expect (s.canvas.findControl (s.a)->isVisible() && juce::Component::getNumCurrentlyModalComponents() == 0,
                "fast clicks on the eye rename nothing");
    }

    void testGroups()
    {
        beginTest ("groups hold layers; a collapsed one takes no room, and the layers below keep their meaning");

        Scene s;
        CanvasUser user (s);
        const auto click = [&] (juce::Point<int> position)    { user.mouse.click (position); runMessages (20); };

        // The heading of the new group makes a fourth row next to the three layers.
        click (s.atButton (75)); // "Add Group"
        expectEquals (s.getNumRows(), 4);

        // Layers outside the group come first here, so Knob 1 goes to the end. The rows are now
        // Knob 2, Label 1, the heading and Knob 1, which makes row 2 the group.
        expect (user.chooseFromMenu (s.at (0, name), { "Move to Group", "New Group" }));
        expectEquals (s.getOrder(), juce::String ("Knob 2 Label 1 Knob 1"));

        expect (user.chooseFromMenu (s.at (2, name), { "Rename Group" }) && DockFixture::answer ("Header"));
        expectEquals (s.canvas.getLayerGroups().front()[IDs::layerName].toString(), juce::String ("Header"));

        // The eye of the heading hides the layer inside the group, and the second click brings it
        // back.
        click (s.at (2, eye));
        expect (! s.canvas.findControl (s.a)->isVisible());
        click (s.at (2, eye));

        // Moves Label 1 from index 1 to 2, so the rows are Knob 2, the heading, Knob 1 and Label
        // 1. Collapsing the heading in row 1 then leaves two.
        s.canvas.reorderLayer (1, 2); // into the group, behind the other
        runMessages (20);
        click (s.at (1, arrow));
        expectEquals (s.getNumRows(), 2);

        s.canvas.createNewLayer ("Last");
        runMessages (20);
        // Row 2 is now "Last", but its layer index is 3, because the two collapsed layers still
        // count. Taking the row for the index would hide Label 1, which the second condition rules
        // out.
        click (s.at (2, eye));
        expect (! s.canvas.isLayerVisible (3) && s.canvas.isLayerVisible (2));

        // Only the heading goes: the four rows left are the four layers, with those from the group
        // in sight again.
        expect (user.chooseFromMenu (s.at (1, name), { "Delete Group" }));
        expectEquals (s.getNumRows(), 4);
    }

    void testSelection()
    {
        beginTest ("a click on a layer selects its control, and only that; without one the layer itself can be deleted");

        Scene s;
        CanvasUser user (s);
        // The selection is made before the empty layer is added, to show that a new layer from the
        // canvas doesn't take it over.
        s.canvas.selectComponent (s.a[IDs::compIndex], false);
        s.canvas.createNewLayer ("Empty");
        runMessages (20);
        expectEquals (s.content.getSelectedLayer(), 0, "the selected control's layer");

        user.mouse.click (s.at (3, name));
        runMessages (20);
        expectEquals (s.content.getSelectedLayer(), 3);

        // Deletes the lit layer, "Empty", and leaves the other three as they were.
        user.mouse.click (s.atButton (10));
        runMessages (20);
        expectEquals (s.getOrder(), juce::String ("Knob 1 Knob 2 Label 1"));

        user.mouse.click (s.at (1, name));
        user.type (juce::KeyPress::deleteKey);
        // A node without a parent has left the tree, so this shows that b alone was removed.
        expect (s.a.getParent().isValid() && ! s.b.getParent().isValid() && s.c.getParent().isValid());

        beginTest ("a click on an empty layer selects nothing, so Delete removes nothing; a new layer is empty too");

        // The first pass clicks on an empty layer that is already there; the second adds one from
        // the menu, which must light it without a click.
        for (const auto isNew : { false, true })
        {
            if (! isNew)
                s.canvas.createNewLayer ("Empty");

            // Gives Delete something to remove in case the selection survives, without which the
            // check below would prove nothing.
            s.canvas.selectComponent (s.a[IDs::compIndex], false);
            runMessages (20);

            if (isNew)
                expect (user.chooseFromMenu (s.atButton (45), { "Add Layer" }));
            else
                user.mouse.click (s.at (s.getNumRows() - 1, name));

            runMessages (20);
            expectEquals (s.content.getSelectedLayer(), s.canvas.getLayerCount() - 1);
            expect (s.canvas.getValidSelectedCompIndices().empty());
            user.type (juce::KeyPress::deleteKey);
            expect (s.a.getParent().isValid());
        }

        beginTest ("a click on the lit row of several selected controls leaves that one alone");

        s.canvas.selectAllComponents();
        runMessages (20);
        // The layer index can serve as the row here because the scene has no groups.
        user.mouse.click (s.at (s.content.getSelectedLayer(), name));
        expectEquals ((int) s.canvas.getValidSelectedCompIndices().size(), 1);
    }

    // Each case starts from a fresh scene and must leave exactly one transaction, which lies
    // between a change of background before it and a change of width after it.
    void testUndo()
    {
        beginTest ("whatever the mouse does to the layers is one undo step, and takes nothing else back");

        struct Case { const char* what; std::function<void (Scene&, CanvasUser&)> edit; };

        for (const auto& c : { Case { "hide", [] (Scene& s, CanvasUser& user) { user.mouse.click (s.at (0, eye)); } },
                               Case { "lock", [] (Scene& s, CanvasUser& user) { user.mouse.click (s.at (0, lock)); } },
                               Case { "fade", [] (Scene& s, CanvasUser& user)
                               {
                                   // Messages run in the middle of the drag, so the list can
                                   // update between two moves, and the fade must still be a single
                                   // step.
                                   user.mouse.press (s.at (0, -20));
                                   user.mouse.dragTo (s.at (0, -30));
                                   runMessages (20);
                                   user.mouse.dragTo (s.at (0, -40));
                                   user.mouse.release();
                               } },
                               Case { "rename a label's", [] (Scene& s, CanvasUser& user)
                               {
                                   // Row 2 is the label, whose text changes along with the name of
                                   // its layer; one undo has to restore both.
                                   user.mouse.doubleClick (s.at (2, name));
                                   DockFixture::answer ("New");
                               } },
                               Case { "move", [] (Scene& s, CanvasUser& user) { user.mouse.drag (s.at (2, name), s.at (0, name)); } },
                               Case { "add", [] (Scene& s, CanvasUser& user) { user.chooseFromMenu (s.atButton (45), { "Add Layer" }); } },
                               Case { "delete", [] (Scene& s, CanvasUser& user)
                               {
                                   user.mouse.click (s.at (1, name));
                                   runMessages (20);
                                   user.mouse.click (s.atButton (10));
                               } },
                               Case { "add a group", [] (Scene& s, CanvasUser& user) { user.mouse.click (s.atButton (75)); } } })
        {
            Scene s;
            CanvasUser user (s);
            // Removes the steps that building the scene left behind.
            RUndoManager::get()->clearUndoHistory();
            // Stands for an earlier edit. If the case joined this transaction, the second undo
            // would take the colour back too, and the tree would no longer equal before.
            RUndoManager::newTransaction ("Background");
            s.gui.setProperty (IDs::bgColor, "ff123456", RUndoManager::get());
            const auto before = withoutNumbers (s.gui);

            c.edit (s, user);
            // Opens no transaction of its own. If the case left its own open, the first undo would
            // take back both, and after would equal before.
            s.gui.setProperty (IDs::guiW, 900, RUndoManager::get()); // whatever comes next is apart
            RUndoManager::undoLast();
            const auto after = withoutNumbers (s.gui);
            expect (! after.isEquivalentTo (before), c.what);

            // The first undo took back the width alone, so this one must take back the case and
            // nothing more.
            RUndoManager::undoLast();
            expect (withoutNumbers (s.gui).isEquivalentTo (before), c.what);
            RUndoManager::redoLast();
            expect (withoutNumbers (s.gui).isEquivalentTo (after), c.what);
            expectEquals (findDisagreement (s.canvas), juce::String(), c.what);
        }
    }

    void testScrolling()
    {
        beginTest ("the list scrolls to the lit row when another one is lit, and otherwise stays where the user looks");

        Scene s;

        // Makes 43 rows, or 1290 pixels, so that the list has something to scroll. The newer
        // layers come first, which puts a and b in rows 40 and 41.
        for (int i = 0; i < 40; ++i)
            s.canvas.createKnob (10 * i, 300);

        auto& viewport = *s.content.findParentComponentOfClass<juce::Viewport>();
        // Both rectangles are in the list's own coordinates, and the whole row has to be inside.
        const auto isInView = [&] { return viewport.getViewArea().contains (s.content.getSelectedRow()); };

        for (const auto& node : { s.a, s.canvas.getControlNodes().back(), s.b })
        {
            s.canvas.selectComponent (node[IDs::compIndex], false);
            runMessages (20);
            expect (isInView());
        }

        // Scrolls away from b, which stays selected. Hiding a layer updates the list without
        // lighting another row, so the view must stay at the top.
        viewport.setViewPosition (0, 0);
        s.canvas.setLayerVisibility (3, false);
        runMessages (20);
        expectEquals (viewport.getViewPositionY(), 0);
    }

    void testOtherProject()
    {
        beginTest ("the list follows a cleared interface, and outlives the canvas");

        auto project = CanvasFixture::createProject();
        // Held by pointer so that it can be destroyed while the manager lives on.
        auto canvas = std::make_unique<GUIView> (project, nullptr);
        canvas->createKnob (0, 0);
        LayerManager manager (project, *canvas);
        auto& content = *DockFixture::find<LayerPanelContent> (manager);
        expectEquals (content.getHeight(), 30);

        canvas->clearAllComps();
        canvas->createKnob (0, 0);
        canvas->createKnob (0, 0);
        runMessages (20);
        expectEquals (content.getHeight(), 30 * canvas->getLayerCount());
        // Makes sure that the list really had to grow, as the height of a single row was already
        // right before the clearing.
        expect (canvas->getLayerCount() > 1);

        canvas.reset();
        // The project keeps the tree alive, so this change can still reach the list when there is
        // no canvas to ask; it must then report no layer, as -1.
        project.getChildWithName (IDs::GUI).setProperty (IDs::selectedComp, 1, nullptr);
        runMessages (20);
        expectEquals (content.getSelectedLayer(), -1);
    }
};

// Constructing it is enough to put it on JUCE's list of tests.
static LayerPanelTests layerPanelTests;
