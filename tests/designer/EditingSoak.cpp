/*
 * Edits one canvas with weighted random operations for a set number of seconds and checks it after
 * each stretch. In a round, runTest lets editFreely mix edits with undo and redo, lets editAndUndo
 * take a stretch back and bring it again, and has checkSavedFile write and reopen the result. The
 * rounds share one Session, so the interface carries over from one to the next. runOne draws an
 * operation from the table, notes its name in the history and opens a transaction before running
 * it. A failed check prints that history and ends the loop after the current round.
 */
#include "projects/InterfaceAssets.h"
#include "services/JsonText.h"
#include "services/RUndoManager.h"
#include "services/TreeFiles.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestOptions.h"
#include "tests/support/TestPictures.h"

/** Somebody edits an interface without any plan for a long time; it must stay whole, and undo must keep its word. */
struct EditingSoak final : juce::UnitTest
{
    // Has a category of its own, so a run of the "designer" tests alone leaves this long one out.
    EditingSoak() : UnitTest ("Designer editing session", "Soak") {}

    // The canvas in its own window, with helpers that make random choices. They share the
    // generator whose seed runTest logs.
    struct Session : CanvasFixture
    {
        // Keeps a reference to the generator, which therefore has to outlive the session.
        explicit Session (juce::Random& r) : random (r)
        {
            addToDesktop (juce::ComponentPeer::windowIsTemporary);
            setVisible (true);
        }

        // Gives 0 to end - 1. An end of 0 is raised to 1 because nextInt needs a positive limit,
        // so the result for an empty list is 0, and callers must test for emptiness before they
        // use it as an index.
        int pick (int end)    { return random.nextInt (juce::jmax (1, end)); }

        // Gives an invalid tree when there are no controls. Reading a property from that yields a
        // void value, but writing needs the check in setProperty.
        juce::ValueTree pickControl()
        {
            const auto nodes = canvas.getControlNodes();
            return nodes.empty() ? juce::ValueTree() : nodes[(size_t) pick ((int) nodes.size())];
        }

        juce::Point<float> pickPosition()    { return { (float) pick (canvas.getWidth()), (float) pick (canvas.getHeight()) }; }
        // Runs from -1 to the number of layers: with 3 layers it gives -1 to 3, so both ends lie
        // outside the valid indices and the canvas has to cope with them.
        int pickLayer()                      { return pick (canvas.getLayerCount() + 2) - 1; }

        // Writes through the undo manager, so the change belongs to the transaction that runOne
        // opened. An invalid node is skipped, as a ValueTree without content can't take
        // properties.
        void setProperty (juce::ValueTree node, const juce::Identifier& property, const juce::var& value)
        {
            if (node.isValid())
                node.setProperty (property, value, RUndoManager::get());
        }

        juce::Random& random;
    };

    // One kind of edit. The function gets the session as an argument, so the table can be built
    // once and used for whichever session is running.
    struct Operation
    {
        // Serves both as the entry in the history and as the name of the undo transaction.
        const char* what;
        // The share of the draws, relative to the sum of the weights that take part. These are 146
        // for the whole table and 141 for the undoable ones, so "create" with 30 comes up in about
        // a fifth of the draws.
        int weight;
        bool isUndoable; // all it changes comes back by undo
        std::function<void (Session&)> run;
    };

    // Built on the first call and kept. An operation that changes something undo doesn't restore
    // must be marked false, or the comparison in editAndUndo fails.
    static const std::vector<Operation>& getOperations()
    {
        static const std::vector<Operation> operations
        {
            { "create", 30, true, [] (Session& s)
            {
                // The limit of 120 controls keeps the interface from growing without end over a
                // long run. Positions run from -200 to 1199 and from -100 to 799, so some controls
                // start left of or above the canvas.
                if (s.canvas.getControlNodes().size() < 120)
                    s.canvas.createControl ((NewControl) s.pick ((int) NewControl::numKinds), s.pick (1400) - 200, s.pick (900) - 100);
            } },
            { "duplicate", 10, true, [] (Session& s)
            {
                // With 5 children the index runs from 0 to 6, so it also reaches past the last
                // child.
                if (s.canvas.getControlNodes().size() < 120)
                    s.canvas.duplicateCompAtIndex (s.pick (s.gui.getNumChildren() + 2));
            } },
            { "duplicate the selection", 2, true, [] (Session& s)
            {
                // Duplicating adds as many controls as are selected, so they count towards the
                // limit beforehand.
                if (s.canvas.getControlNodes().size() + s.canvas.getValidSelectedCompIndices().size() < 120)
                    s.canvas.duplicateSelectedComponents();
            } },
            { "clear the interface", 1, true, [] (Session& s)
            {
                // Goes on in one of five draws only, which makes a clear rarer than the smallest
                // weight allows.
                if (s.pick (5) > 0)
                    return;

                // The children go through the undo manager first so that undo can bring them back;
                // clearAllComps is given no undo manager and comes when the tree is already empty.
                s.gui.removeAllChildren (RUndoManager::get());
                s.canvas.clearAllComps();
            } },
            { "remove", 4, true, [] (Session& s)
            {
                if (const auto node = s.pickControl(); node.isValid())
                    s.gui.removeChild (node, RUndoManager::get());
            } },
            { "drag", 12, true, [] (Session& s)
            {
                auto node = s.pickControl();

                if (s.canvas.isLayerLocked (s.canvas.getComponentLayerIndex (node[IDs::compIndex])))
                    return; // the mouse doesn't reach it

                // Makes 0 to 5 moves of up to 10 pixels in each direction. The position is read
                // anew for each, so the moves add up, and they share one transaction, so a single
                // undo takes back the whole drag.
                for (int step = s.pick (6); step > 0; --step)
                {
                    s.setProperty (node, IDs::x, (int) node[IDs::x] + s.pick (21) - 10);
                    s.setProperty (node, IDs::y, (int) node[IDs::y] + s.pick (21) - 10);
                }
            } },
            { "resize", 4, true, [] (Session& s)
            {
                auto node = s.pickControl();
                s.setProperty (node, IDs::w, 10 + s.pick (300));
                s.setProperty (node, IDs::h, 10 + s.pick (300));
            } },
            { "move together", 3, true, [] (Session& s)
            {
                // The two picks are independent, so the list may name the same control twice, or
                // hold two invalid nodes when there are no controls.
                s.canvas.moveControls ({ s.pickControl(), s.pickControl() }, { s.pick (9) - 4, s.pick (9) - 4 });
            } },
            { "select", 10, true, [] (Session& s)
            {
                s.canvas.selectComponent (s.pick (s.gui.getNumChildren() + 2), s.random.nextBool());
            } },
            { "select all", 1, true, [] (Session& s)       { s.canvas.selectAllComponents(); } },
            { "link", 3, true, [] (Session& s)
            {
                const juce::StringArray links { "", "reverbMix", "veq:band:1:gain", "Preset Select" };
                s.canvas.setComponentLinkID (s.pick (s.gui.getNumChildren() + 2), links[s.pick (4)]);
            } },
            { "replace picture", 2, true, [] (Session& s)
            {
                const auto node = s.pickControl();

                // Only kinds with a picture property qualify. With just five new paths to choose
                // from, several controls can come to use the same one, and a later replacement
                // then starts from a shared path.
                if (const auto* kind = findControlKind (node); kind != nullptr && ! kind->images.empty())
                    s.canvas.replaceAssetGlobally (node[kind->images.front().name],
                                                   "/nowhere/Picture " + juce::String (s.pick (5)) + ".png");
            } },
            { "put on a panel", 4, true, [] (Session& s)
            {
                // The picked control isn't compared with the panel, so a panel may be given itself
                // as its parent.
                if (const auto panels = s.canvas.getControls (ControlType::panelContainer); ! panels.empty())
                    s.setProperty (s.pickControl(), IDs::parentPanelId,
                                   panels[(size_t) s.pick ((int) panels.size())]->getNode()[IDs::panelId]);
            } },
            { "put on a tab", 4, true, [] (Session& s)
            {
                // The tab index runs from 0 to 2. Where there are fewer tabs getChild gives an
                // invalid tree, and the control gets a void tab id.
                if (const auto containers = s.canvas.getControls (ControlType::tabbedContainer); ! containers.empty())
                    s.setProperty (s.pickControl(), IDs::parentTabId, containers[(size_t) s.pick ((int) containers.size())]->getNode()
                                                                          .getChildWithName (IDs::TABS).getChild (s.pick (3))[IDs::tabId]);
            } },
            { "drag on the canvas", 8, true, [] (Session& s)
            {
                const auto from = s.pickPosition(), to = s.pickPosition();
                // Calls the mouse handlers directly, in the order of a real gesture: press, a move
                // to halfway, a move to the end, release. The starting point stays the same in all
                // four events.
                s.canvas.mouseDown (TestPictures::createMouseEvent (s.canvas, from, from));
                s.canvas.mouseDrag (TestPictures::createMouseEvent (s.canvas, from, (from + to) / 2));
                s.canvas.mouseDrag (TestPictures::createMouseEvent (s.canvas, from, to));
                s.canvas.mouseUp (TestPictures::createMouseEvent (s.canvas, from, to));
            } },
            { "press a key", 8, true, [] (Session& s)
            {
                using Key = juce::KeyPress;
                constexpr auto shift = juce::ModifierKeys::shiftModifier, control = juce::ModifierKeys::ctrlModifier;
                static const Key keys[] { Key (Key::leftKey), Key (Key::downKey), { Key::upKey, shift, 0 },
                                          { Key::rightKey, shift, 0 }, { 'c', control, 0 }, Key ('x') };
                s.canvas.keyPressed (keys[s.pick ((int) std::size (keys))]);
            } },
            { "delete the selection", 1, true, [] (Session& s)
            {
                // Kept apart from the other keys, with a low weight and fewer than 20 selected
                // controls, because after "select all" it could empty the interface.
                if (s.canvas.getValidSelectedCompIndices().size() < 20)
                    s.canvas.keyPressed (juce::KeyPress (juce::KeyPress::deleteKey));
            } },
            { "paste", 3, true, [] (Session& s)
            {
                // The limit is tested before the paste, so pasting several controls at once can
                // end above 120.
                if (s.canvas.getControlNodes().size() < 120)
                    s.canvas.pasteComponents (s.pick (1000), s.pick (600));
            } },
            { "paste a template", 2, true, [] (Session& s)
            {
                juce::ValueTree tree ("Template");

                // Adds up to five copies, or none once the limit is reached, so empty templates
                // get pasted too. They have to be copies because a node can have only one parent,
                // and the same control may be picked twice.
                for (int i = s.canvas.getControlNodes().size() < 120 ? s.pick (6) : 0; i > 0; --i)
                    tree.appendChild (s.pickControl().createCopy(), nullptr);

                s.canvas.pasteTemplate (tree, { s.pick (1000), s.pick (600) });
            } },
            { "hide or show", 3, true, [] (Session& s)     { s.setProperty (s.pickControl(), IDs::visible, s.random.nextBool()); } },
            { "toggle a panel", 3, false, [] (Session& s)
            {
                // A control without a panelId gives an empty id here.
                const auto id = s.random.nextBool() ? s.pickControl()[IDs::panelId].toString() : "PRESET_BROWSER";
                s.canvas.togglePanelById (id, s.random.nextBool());
            } },
            { "move to a layer", 3, true, [] (Session& s)
            {
                if (s.random.nextBool())
                    s.canvas.moveComponentToLayer (s.pick (s.gui.getNumChildren() + 2), s.pickLayer());
                else
                    s.canvas.moveSelectedComponentsToLayer (s.pickLayer());
            } },
            { "edit layers", 12, true, [] (Session& s)
            {
                // The group is drawn before the switch, whichever case follows. Without groups its
                // id is empty, and the cases that use it pass that on.
                const auto groups = s.canvas.getLayerGroups();
                const auto group = groups.empty()
                                       ? juce::String()
                                       : groups[(size_t) s.pick ((int) groups.size())][IDs::layerGroupID].toString();

                switch (s.pick (10))
                {
                    case 0:     s.canvas.createNewLayer ("New"); break;
                    case 1:     s.canvas.deleteLayer (s.pickLayer()); break;
                    case 2:     s.canvas.reorderLayer (s.pickLayer(), s.pickLayer()); break;
                    case 3:     s.canvas.moveLayerToGroup (s.pickLayer(), s.random.nextBool() ? group : juce::String()); break;
                    case 4:     s.canvas.createLayerGroupFromSelection(); break;
                    case 5:     s.canvas.deleteLayerGroup (group); break;
                    case 6:     s.canvas.setLayerVisibility (s.pickLayer(), s.random.nextBool()); break;
                    // Locks in one of four calls and unlocks otherwise, since "drag" gives up on a
                    // control whose layer is locked.
                    case 7:     s.canvas.setLayerLocked (s.pickLayer(), s.pick (4) == 0); break;
                    case 8:     s.canvas.setLayerOpacity (s.pickLayer(), s.random.nextFloat()); break;
                    default:    s.canvas.setLayerGroupOpacity (group, s.random.nextFloat()); break;
                }
            } },
            { "drop", 8, true, [] (Session& s)
            {
                if (s.canvas.getControlNodes().size() >= 120)
                    return;

                const juce::StringArray sources { "ComponentBrowser", "FXComponentBrowser", "FXModuleBrowser" };
                // Carries the properties for all three sources at once, so the source can be drawn
                // independently of the rest.
                const auto description = createObject ({ { "source", sources[s.pick (3)] },
                                                         { "componentId", s.pick (21) },
                                                         { "linkedParameter", "reverbMix" },
                                                         { "name", "Mix" },
                                                         { "components", juce::StringArray { "reverbMix", "delayMix",
                                                                                             "visualEQEnabled" } } });
                s.canvas.itemDropped ({ description, nullptr, s.pickPosition().toInt() });
            } },
            { "add to a container", 3, true, [] (Session& s)
            {
                if (s.canvas.getControlNodes().size() >= 120)
                    return;

                s.canvas.addComponentToTab (s.pick (s.gui.getNumChildren() + 2), s.pick (4), s.pick (15));
                s.canvas.addAssetToPanel (s.pickControl()[IDs::panelId], s.pick (13), s.pick (1000), s.pick (600));
            } },
            { "preview", 1, false, [] (Session& s)    { s.canvas.setPreviewModeOn (s.random.nextBool()); } },
            { "test", 1, false, [] (Session& s)       { s.canvas.setTestModeOn (s.random.nextBool()); } }
        };

        return operations;
    }

    void runTest() override
    {
        beginTest ("tree, canvas and numbers agree, undo gives back what was there, and the saved project opens the same");

        // Declared before the session, so it is destroyed after it.
        const ScopedHome home;
        auto random = getRandom();
        // Running again with this seed repeats the draws from the start, though the clock decides
        // how many rounds follow.
        logMessage ("seed " + juce::String (random.getSeed()));
        Session session { random };

        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * TestOptions::get().seconds;
        int numSteps = 0;

        // The time is looked at between rounds only, so the last round is finished even when it
        // runs over.
        while (juce::Time::getMillisecondCounterHiRes() < end && getNumFailures() == 0)
        {
            editFreely (session);
            checkAgreement (session, "after editing");
            editAndUndo (session);
            checkSavedFile (session, home.folder.getChildFile ("project.vntrl"));
            numSteps += 2 * stepsPerRound;
        }

        // Fails when the time allowed was too short for a single round, such as 0 seconds, so a
        // run that checked nothing doesn't pass.
        expect (numSteps > 0);
        logMessage (juce::String (numSteps) + " steps, " + juce::String (session.canvas.getControlNodes().size()) + " controls at the end");
    }

    // The undo manager has to hold this many transactions at once, or editAndUndo can't get back
    // to its starting point.
    static constexpr int stepsPerRound = 50;

    int getNumFailures()
    {
        return failed ? 1 : 0;
    }

    // Checks go through here rather than straight to expect, because only this sets the flag that
    // stops the loop in runTest. The history is added to the message on failure only.
    void check (bool condition, const juce::String& what)
    {
        expect (condition, what + (condition ? juce::String() : "; last: " + history.joinIntoString (", ")));
        failed = failed || ! condition;
    }

    // Draws a number below the total weight and subtracts weights until it turns negative. In the
    // full table, 35 becomes 5 after "create" (30) and -5 after "duplicate" (10), so "duplicate"
    // runs. Both loops must leave out the same operations, or the number might not turn negative
    // before the table ends.
    void runOne (Session& session, bool onlyUndoable)
    {
        const auto& operations = getOperations();
        int total = 0;

        for (const auto& operation : operations)
            total += operation.isUndoable || ! onlyUndoable ? operation.weight : 0;

        auto chosen = session.pick (total);

        for (const auto& operation : operations)
        {
            if (onlyUndoable && ! operation.isUndoable)
                continue;

            if ((chosen -= operation.weight) >= 0)
                continue;

            history.add (operation.what);
            // Makes the operation an undo step of its own, apart from the one before.
            RUndoManager::newTransaction (operation.what);
            operation.run (session);
            break;
        }
    }

    void editFreely (Session& session)
    {
        history.clear();

        for (int i = 0; i < stepsPerRound; ++i)
        {
            // On average, one step in eight is an undo, one is a redo and six are operations,
            // including those that undo doesn't cover.
            switch (session.pick (8))
            {
                case 0:     history.add ("undo"); RUndoManager::undoLast(); break;
                case 1:     history.add ("redo"); RUndoManager::redoLast(); break;
                default:    runOne (session, false); break;
            }
        }

        // Clears everything in about one round of fifty. This isn't meant to be undone:
        // editAndUndo empties the undo history before it begins.
        if (session.pick (50) == 0)
            session.canvas.clearAllComps();
    }

    void editAndUndo (Session& session)
    {
        auto* undoManager = RUndoManager::get();
        // With the history empty, undoing until nothing is left ends exactly where this stretch
        // began.
        undoManager->clearUndoHistory();
        history.clear();
        session.canvas.setPreviewModeOn (false); // what is tried out goes back without undo
        session.canvas.setTestModeOn (false);

        // Taken only after both modes are off, so that leaving them isn't mistaken for a
        // difference.
        const auto before = withoutNumbers (session.gui);

        for (int i = 0; i < stepsPerRound; ++i)
            runOne (session, true);

        checkAgreement (session, "after an undoable stretch");
        const auto after = withoutNumbers (session.gui);

        while (undoManager->canUndo())
            RUndoManager::undoLast();

        check (withoutNumbers (session.gui).isEquivalentTo (before), "undo");
        checkAgreement (session, "after undo");

        // Redoing everything is a check in itself, and also leaves the edited interface in place
        // for checkSavedFile and the next round.
        while (undoManager->canRedo())
            RUndoManager::redoLast();

        check (withoutNumbers (session.gui).isEquivalentTo (after), "redo");
        checkAgreement (session, "after redo");
    }

    // An empty text from findDisagreement means that all is well; otherwise it becomes part of the
    // message.
    void checkAgreement (Session& session, const juce::String& when)
    {
        const auto disagreement = findDisagreement (session.canvas);
        check (disagreement.isEmpty(), when + ": " + disagreement);
    }

    void checkSavedFile (Session& session, const juce::File& file)
    {
        // The reopened project is compared with this copy, which is what was written, and not with
        // the session's own tree.
        const auto saved = createSelfContainedCopy (session.project);
        check (saveValueTree (saved, file), "save");

        auto loaded = loadInstrumentFromDisk (file);
        check (loaded.isValid(), "open");

        // A second canvas is built on the loaded tree alone, so it can't lean on anything the
        // session's canvas remembers.
        GUIView canvas { loaded, nullptr };
        const auto disagreement = findDisagreement (canvas);
        check (disagreement.isEmpty(), "opened: " + disagreement);
        // Compared as XML text, in which the number 100 and the string "100" look alike, so a type
        // that changed on the way through the file doesn't count. The order of properties and
        // children does.
        check (withoutNumbers (loaded.getChildWithName (IDs::GUI)).toXmlString()
                   == withoutNumbers (saved.getChildWithName (IDs::GUI)).toXmlString(),
               "the same");
    }

    // What was done since the current stretch began; editFreely and editAndUndo each start it
    // afresh.
    juce::StringArray history;
    // Never goes back to false, so one failed check ends the session.
    bool failed = false;
};

// A juce::UnitTest enters itself in the list of tests when constructed, so this object is all the
// registration needed.
static EditingSoak editingSoak;
