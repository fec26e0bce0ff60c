#include "controls/rows/CatalogueRows.h"
#include "model/IDs.h"
#include "services/RUndoManager.h"
#include "tests/support/RowUser.h"
#include "tests/support/TestMouse.h"
#include "tests/support/TestPictures.h"
#include "widgets/rows/ColourChoice.h"
#include "widgets/rows/SliderRows.h"
#include "widgets/rows/ValidatedTextPropertyComponent.h"

/** What holds for every property row of the program. */
struct RowTests final : juce::UnitTest
{
    RowTests() : UnitTest ("Property rows", "widgets") {}

    struct Scene
    {
        Scene (const juce::Identifier& name, const RowKind& kind, const juce::var& stored) : property (name)
        {
            if (! stored.isVoid())
                node.setProperty (property, stored, nullptr);

            history.clearUndoHistory();
            row = createRow (node, { "Row", property, kind });
            row->setSize (400, 25);
            row->setVisible (true);
            row->addToDesktop (juce::ComponentPeer::windowIsTemporary); // its editors want the keyboard
        }

        ~Scene()    { history.clearUndoHistory(); }

        juce::var get() const    { return node[property]; }

        juce::UndoManager& history = *RUndoManager::get();
        juce::ValueTree node { IDs::PRESET };
        juce::Identifier property;
        std::unique_ptr<PropertyRow> row;
    };

    void runTest() override
    {
        testShowing();
        testTyping();
        testDragging();
        testRange();
        testWheel();
        testText();
        testPicker();
    }

    void testShowing()
    {
        beginTest ("showing a value, and following it, writes nothing");

        struct Case { juce::Identifier property; RowKind kind; juce::var stored; const char* shown; };

        for (const auto& c : { Case { IDs::drive, Rows::parameter ("dB"), 9, "9.0dB" },
                               Case { IDs::drive, Rows::parameter(), "9.03", "9.0 dB" },
                               Case { IDs::drive, Rows::parameter (""), 400, "24.0" },
                               Case { IDs::filterCutoff, Rows::parameter(), 1200, "1.20 kHz" },
                               Case { IDs::pitchBendRange, Rows::parameter(), "2.0", "2" },
                               Case { IDs::numVoices, Rows::parameter(), 32, "32" },
                               Case { IDs::synthMode, Rows::parameter(), 7, "" },
                               Case { IDs::fontHeight, Rows::slider ({ 5, 72, 1, 1, " points" }), {}, "5 points" },
                               Case { IDs::loopEnd, Rows::slider ({ 0, 0, 1 }), 10, "0" },
                               Case { IDs::x, Rows::integer (-9, 999), "12.0", "12" } })
        {
            Scene scene (c.property, c.kind, c.stored);
            runPendingMessages();
            expectEquals (RowUser::getText (*scene.row), juce::String (c.shown));
            expect (scene.get().equalsWithSameType (c.stored), c.property.toString());

            scene.node.setProperty (c.property, 1.00001, nullptr);
            runPendingMessages();
            expect (scene.get().equalsWithSameType (1.00001) && ! scene.history.canUndo(), c.property.toString());
        }
    }

    void testTyping()
    {
        beginTest ("typed text is limited or refused, and the row shows what holds");

        struct Case { RowKind kind; const char* typed; double stored; const char* shown; };
        const auto slider = Rows::slider ({ -60, 2000, 0.1, 1, "dB" }), integer = Rows::integer (1, 9999);

        for (const auto& c : { Case { slider, "0.3", 0.3, "0.3dB" },    Case { slider, "-3,5 dB", -3.5, "-3.5dB" },
                               Case { slider, "1.2k", 1200, "1200.0dB" }, Case { slider, "-900", -60, "-60.0dB" },
                               Case { slider, "abc", 7, "7.0dB" },      Case { slider, "", 7, "7.0dB" },
                               Case { slider, "nan", 7, "7.0dB" },      Case { slider, "1e999", 7, "7.0dB" },
                               Case { integer, "120", 120, "120" },     Case { integer, "abc", 7, "7" },
                               Case { integer, "", 7, "7" },            Case { integer, "0", 7, "7" } })
        {
            Scene scene (IDs::gain, c.kind, 7);
            RowUser::type (*scene.row, c.typed);
            expect (! scene.get().isString() && juce::exactlyEqual ((double) scene.get(), c.stored), c.typed);
            expectEquals (RowUser::getText (*scene.row), juce::String (c.shown));
            expect (scene.history.canUndo() != juce::exactlyEqual (c.stored, 7.0), c.typed);
        }
    }

    void testDragging()
    {
        beginTest ("a drag is one named step, apart from what comes before and after it");

        Scene scene (IDs::filterCutoff, Rows::parameter(), 20.0);
        TestMouse mouse (*scene.row);
        auto& slider = findChild<juce::Slider> (*scene.row);
        const auto at = [&] (double hertz) { return juce::Point (slider.getX() + (int) slider.getPositionOfValue (hertz), 12); };

        int numPresses = 0;
        scene.row->onPress = [&] { ++numPresses; };

        expectWithinAbsoluteError (slider.proportionOfLengthToValue (0.5), 632.5, 1.0, "octaves are equally long");

        scene.node.setProperty (IDs::x, 1, &scene.history);
        mouse.drag (at (100), at (1000));
        const auto first = scene.get();
        mouse.drag (at (1000), at (8000));
        scene.node.setProperty (IDs::y, 1, &scene.history);

        expectWithinAbsoluteError ((double) first, 1000.0, 100.0);
        scene.history.undo();
        expect ((double) scene.get() > 7000.0);
        expectEquals (scene.history.getUndoDescription(), juce::String ("Change Row"));
        scene.history.undo();
        expect (scene.get() == first);
        scene.history.undo();
        expect (slider.getValue() < 21.0 && scene.node.hasProperty (IDs::x));

        runPendingMessages();
        expect (scene.history.canRedo());
        expectEquals (numPresses, 2);
    }

    void testRange()
    {
        beginTest ("each thumb of a range writes its own end only");

        Scene scene (IDs::keyStart, Rows::range (IDs::keyEnd, { 0, 127, 1 }), 60.2);
        expectEquals (RowUser::getText (*scene.row), juce::String ("60 to 127"), "a missing end is the last");
        scene.node.setProperty (IDs::keyEnd, 72, nullptr);
        expectEquals (RowUser::getText (*scene.row), juce::String ("60 to 72"));

        TestMouse mouse (*scene.row);
        auto& slider = findChild<juce::Slider> (*scene.row);
        const auto at = [&] (double key) { return juce::Point (slider.getX() + (int) slider.getPositionOfValue (key), 12); };

        mouse.drag (at (74), { 399, 12 });
        runPendingMessages();
        expect (scene.get() == juce::var (60.2) && (int) scene.node[IDs::keyEnd] == 127);

        scene.history.undo();
        expectEquals (RowUser::getText (*scene.row), juce::String ("60 to 72"));
        expect (! scene.history.canUndo());
    }

    void testWheel()
    {
        beginTest ("the wheel scrolls the panel wherever the mouse is on a row");

        juce::ValueTree node (IDs::PRESET);
        juce::PropertyPanel panel;
        panel.addProperties (createRows (node, RowTable (8, RowSpec { "Row", IDs::hue, Rows::slider ({ 0, 100, 1 }) })));
        panel.setSize (300, 100);

        auto& viewport = panel.getViewport();
        auto& slider = findChild<juce::Slider> (panel);

        for (auto* component : std::initializer_list<juce::Component*> { &slider, &findChild<juce::Label> (slider) })
        {
            viewport.setViewPosition (0, 0);
            component->mouseWheelMove (TestPictures::createMouseEvent (*component, { 5, 5 }, { 5, 5 }),
                                       { 0.0f, -0.2f, false, false, false });
            expectGreaterThan (viewport.getViewPositionY(), 0);
            expect (! node.hasProperty (IDs::hue));
        }
    }

    void testText()
    {
        beginTest ("a text row keeps to its filter and its length, and can be made to finish");

        const auto digits = [] (const PropertyRow::Target& target)
        {
            return std::make_unique<ValidatedTextPropertyComponent> (
                target, 4, false, std::make_unique<juce::TextEditor::LengthAndCharacterRestriction> (0, "0123456789"));
        };

        Scene scene (IDs::text, digits, "a longer text");
        auto& row = dynamic_cast<ValidatedTextPropertyComponent&> (*scene.row);
        expectEquals (RowUser::getText (row), juce::String ("a longer text"));

        row.getLabel().showEditor();
        row.getLabel().getCurrentTextEditor()->insertTextAtCaret ("1a2b3456");
        expect (! scene.history.canUndo());
        row.commitCurrentEditor();
        expectEquals (scene.get().toString(), juce::String ("1234"));

        beginTest ("dropped files add their paths");

        Scene plain (IDs::text, Rows::text (0), "");
        findAll<juce::FileDragAndDropTarget> (*plain.row).front()->filesDropped ({ "/a", "/b" }, 0, 0);
        expectEquals (plain.get().toString(), juce::String ("/a, /b"));
    }

    void testPicker()
    {
        beginTest ("the colour picker outlasts the window manager's events, but not its owner");

        auto choice = std::make_unique<ColourChoice> ("Choose");
        choice->setSize (200, 25);
        RowUser::openPicker (*choice);

        juce::Component::getCurrentlyModalComponent()->inputAttemptWhenModal(); // as when the window below is restacked
        runMessages (300);
        juce::Component::getCurrentlyModalComponent()->inputAttemptWhenModal();
        runPendingMessages();
        expect (juce::Component::getCurrentlyModalComponent() != nullptr);

        findChild<juce::ColourSelector> (*juce::Component::getCurrentlyModalComponent()).setCurrentColour (juce::Colours::red);
        choice.reset();
        runPendingMessages();
        expect (juce::Component::getCurrentlyModalComponent() == nullptr);
    }
};

static RowTests rowTests;
