#include "designer/layers/LayerPanelContent.h"
#include "model/interface/InterfaceVisibility.h"
#include "services/JsonText.h"
#include "services/RUndoManager.h"
#include "tests/app/soak/RandomUser.h"
#include "tests/designer/DockFixture.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestOptions.h"

/** Somebody without a plan at the canvas and the list of layers, with the mouse, the keys and all menus. What has a frame, what the
    inspector and the list show and what the next key changes must always be the same, and undo must give everything back. */
struct SelectionSoak final : juce::UnitTest
{
    SelectionSoak() : UnitTest ("Designer: canvas and layers in random hands", "Soak") {}

    using Key = juce::KeyPress;

    struct Session : DockFixture
    {
        explicit Session (const juce::File& folder) : user (TestOptions::get().seed, folder)
        {
            addToDesktop (juce::ComponentPeer::windowIsTemporary);
            setVisible (true);
        }

        ~Session() override    { user.answerEverything(); }

        LayerPanel& layers = *find<LayerPanel> (manager);
        LayerPanelContent& rows = *find<LayerPanelContent> (manager);
        RandomUser user;
    };

    struct Step
    {
        const char* what;
        int weight;
        void (*run) (Session&);
    };

    static const std::vector<Step>& getSteps()
    {
        static const std::vector<Step> steps
        {
            { "the canvas", 30, [] (Session& s) { s.user.useAnythingIn (&s.canvas); } },
            { "empty canvas", 10, [] (Session& s) { s.user.useMouse (s.canvas, s.user.pickPoint (s.canvas.getLocalBounds())); } },
            { "the layers", 30, [] (Session& s) { s.user.useAnythingIn (&s.layers); } },
            { "a key", 15, [] (Session& s)
            {
                if (s.canvas.getControlNodes().size() < 80)
                    s.user.pressAnyKey (s.canvas);
            } },
            { "select all", 2, [] (Session& s) { s.canvas.selectAllComponents(); } },
            { "cut", 1, [] (Session& s) { s.canvas.cutSelectedComponents(); } },
            { "undo", 8, [] (Session& s) { for (int i = 1 + s.user.pick (4); i > 0; --i) RUndoManager::undoLast(); } },
            { "redo", 4, [] (Session& s) { for (int i = 1 + s.user.pick (4); i > 0; --i) RUndoManager::redoLast(); } },
            { "drop", 10, [] (Session& s)
            {
                if (s.canvas.getControlNodes().size() < 80)
                    s.canvas.itemDropped ({ createObject ({ { "source", "ComponentBrowser" }, { "componentId", 1 + s.user.pick (19) } }),
                                            nullptr, s.user.pickPoint (s.canvas.getLocalBounds()) });
            } }
        };

        return steps;
    }

    void runTest() override
    {
        beginTest ("frames, inspector, list and keys agree at every step, and undo and redo lead to the same trees");

        const ScopedHome home;
        Session session (home.folder);
        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * TestOptions::get().seconds;
        int numSteps = 0;

        while (juce::Time::getMillisecondCounterHiRes() < end && ! hasFailed)
        {
            auto& history = *RUndoManager::get();
            history.clearUndoHistory();
            const auto before = describe (session);

            for (int i = 0; i < 60 && ! hasFailed; ++i, ++numSteps)
                takeStep (session);

            while (history.canRedo())
                RUndoManager::redoLast();

            const auto after = describe (session);

            while (history.canUndo())
                RUndoManager::undoLast();

            check (session, describe (session), before, "all undone");

            while (history.canRedo())
                RUndoManager::redoLast();

            check (session, describe (session), after, "all redone");
        }

        expect (numSteps > 0);
        logMessage (juce::String (numSteps) + " steps, " + juce::String (session.canvas.getControlNodes().size())
                    + " controls at the end");
    }

    void takeStep (Session& session)
    {
        std::vector<Step> choices;

        for (const auto& step : getSteps())
            choices.insert (choices.end(), (size_t) step.weight, step);

        const auto step = session.user.pickOf (choices);
        session.user.note (step.what);
        step.run (session);
        session.user.answerEverything();
        checkAgreement (session);

        if (session.user.oneIn (20))
            testInTestMode (session);

        if (session.user.oneIn (8))
            testNextKey (session);
    }

    void checkAgreement (Session& session)
    {
        runPendingMessages();
        auto& canvas = session.canvas;
        check (session, findDisagreement (canvas), {}, "canvas");

        const int inspected = session.gui[IDs::selectedComp];
        check (session, juce::String (session.rows.getSelectedLayer()),
               juce::String (inspected > 0 ? canvas.getComponentLayerIndex (inspected) : canvas.getActiveLayerIndex()), "the lit layer");
    }

    /** Moves or deletes what has a frame and can be clicked, and nothing else but what only a deleted container hid. */
    void testNextKey (Session& session)
    {
        auto& canvas = session.canvas;
        auto mayGo = canvas.getEditableSelection(); // which the check before has compared with the tree
        const auto controls = canvas.getControlNodes();
        const auto isDeleting = session.user.oneIn (2);

        for (const auto compIndex : canvas.getValidSelectedCompIndices())
            if (const auto node = canvas.getComponentStateByCompIndex (compIndex);
                node[IDs::parentTabId].toString().isNotEmpty() || node[IDs::parentPanelId].toString().isNotEmpty())
                mayGo.push_back (node);

        session.user.note (isDeleting ? "Delete" : "Left");
        canvas.keyPressed (Key (isDeleting ? Key::deleteKey : Key::leftKey));

        InterfaceVisibility visibility (session.gui, canvas.getControlNodes(), InterfaceVisibility::Use::design);

        for (const auto& node : controls)
        {
            const auto isMeant = isDeleting && std::find (mayGo.begin(), mayGo.end(), node) != mayGo.end();
            const auto look = visibility.getLook (node);

            if (! node.getParent().isValid())
                check (session, isMeant ? "" : "deleted", {}, "not selected");
            else if (isMeant)
                check (session, look.isVisible && ! look.isLocked ? "there" : "", {}, "selected, but not deleted");
        }

        checkAgreement (session);
    }

    void testInTestMode (Session& session)
    {
        auto& canvas = session.canvas;
        canvas.setPreviewModeOn (true);
        canvas.setTestModeOn (true);
        const auto before = describe (session);

        for (const auto& key : { Key (Key::deleteKey), Key (Key::leftKey), Key ('c', juce::ModifierKeys::ctrlModifier, 0),
                                 Key ('v', juce::ModifierKeys::ctrlModifier, 0), Key ('d', juce::ModifierKeys::ctrlModifier, 0) })
            canvas.keyPressed (key);

        check (session, describe (session), before, "keys while the interface is tried out");
        canvas.setPreviewModeOn (false);
        canvas.setTestModeOn (false);
        checkAgreement (session);
    }

    /** The layers as they are, and of the controls all that the canvas and the list change. Some settings in controls' menus can't
        be undone. */
    static juce::String describe (Session& session)
    {
        const auto gui = withoutNumbers (session.gui);

        for (auto node : gui)
        {
            if (findControlKind (node) == nullptr)
                continue;

            const auto whole = node.createCopy();
            node.removeAllProperties (nullptr);
            node.removeAllChildren (nullptr);

            for (const auto& property : { IDs::x, IDs::y, IDs::w, IDs::h, IDs::layerID, IDs::parentTabId, IDs::parentPanelId, IDs::text,
                                          IDs::linkID })
                node.setProperty (property, whole[property].toString(), nullptr);
        }

        return gui.toXmlString();
    }

    void check (Session& session, const juce::String& actual, const juce::String& expected, const juce::String& what)
    {
        if (actual == expected)
            return;

        const auto a = juce::StringArray::fromLines (actual), b = juce::StringArray::fromLines (expected);
        juce::String difference;

        for (int i = 0; i < juce::jmax (a.size(), b.size()) && difference.isEmpty(); ++i)
            if (a[i] != b[i])
                difference = "\nis:        " + a[i] + "\nshould be: " + b[i];

        hasFailed = true;
        expect (false, what + difference + "\nafter:\n" + session.user.getHistory());
    }

    bool hasFailed = false;
};

static SelectionSoak selectionSoak;
