/*
 * Checks preset and expansion browsers as controls on the canvas: opened and closed in a preview,
 * filled with packs, and dragged with the mouse. The tests compare two things that may differ for
 * a while, the bounds of the control on the canvas and those stored in its node. An opened browser
 * outgrows its stored size and a dragged one runs ahead of its stored place, and both tests check
 * when the two agree again.
 */
#include "library/expansions/ExpansionManager.h"
#include "services/RUndoManager.h"
#include "tests/browsers/PresetUser.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TemplateFiles.h"
#include "tests/support/TestMouse.h"

using namespace PresetUser;

struct BrowserControlTests final : juce::UnitTest
{
    BrowserControlTests() : UnitTest ("Browsers on the canvas", "browsers") {}

    void runTest() override
    {
        testOpeningAndClosing();
        testPacks();
        testDragging();
    }

    void testOpeningAndClosing()
    {
        beginTest ("a template's button opens the preset browser, large enough to work in; closing it turns the button off");

        // Declared before the canvas so that it is destroyed after it, when nothing on the canvas
        // can need the folder any more.
        const ScopedHome home;
        CanvasFixture f (loadTemplate ("Default"));
        TestMouse mouse (f);
        // In preview a click works the button; while designing it would select the control
        // instead, as the end of this test shows.
        f.canvas.setPreviewModeOn (true);

        const auto button = f.gui.getChildWithProperty (IDs::linkID, "togglePresetBrowser");
        const auto node = f.gui.getChildWithProperty (IDs::browserMode, "preset");
        // Read before anything opens, as the size that must come back once the preview ends.
        const auto stored = getBounds (node);
        auto& control = *f.canvas.findControl (node);

        const std::function<void()> waysToClose[]
        {
            [&]
            {
                const auto& cross = find<juce::Button> (find<AppPresetBrowser> (control), "X");
                // The cross's bounds are relative to its own parent but are converted as if they
                // lay in the control, so this needs both to start at the same corner.
                mouse.click (f.getLocalArea (&control, cross.getBounds()).getCentre());
            },
            [&] { mouse.click (control.getBounds().reduced (10).getBottomLeft()); }
        };

        // The second round also shows that a browser can be opened again after it was closed.
        for (const auto& close : waysToClose)
        {
            mouse.click (getBounds (button).getCentre());
            auto& browser = find<AppPresetBrowser> (control);
            expect (control.isVisible() && browser.isVisible() && f.canvas.getLocalBounds().contains (control.getBounds()));
            expectGreaterThan (find<BrowserColumn> (browser, "Presets").getHeight(), 5 * 30);

            close();
            // The button's state has to be stored as off too, or the next click would turn it off
            // instead of opening the browser.
            expect (! control.isVisible() && ! node[IDs::visible] && ! button[IDs::toggleState]);
        }

        beginTest ("while designing it has its stored size, and the mouse selects it");

        // The last round left the browser hidden, so it has to be shown again before it can be
        // measured and clicked.
        f.canvas.togglePanelById ("PRESET_BROWSER", true);
        f.canvas.setPreviewModeOn (false);
        expect (control.getBounds() == stored && getBounds (node) == stored);
        mouse.click (stored.getCentre());
        expect (f.canvas.isInMultiSelection (node[IDs::compIndex]));
    }

    void testDragging()
    {
        beginTest ("a browser follows the mouse, but writes its place only when it is let go, as one step of undo");

        const ScopedHome home;
        CanvasFixture f;
        TestMouse mouse (f);
        const auto node = f.canvas.createExpansionBrowser (20, 20);
        const auto before = getBounds (node);
        const auto& control = *f.canvas.findControl (node);

        struct Case { const char* what; juce::Point<int> grip; juce::Rectangle<int> expected; };

        // With a start at (20, 20) both cases end at (50, 40), but the resized browser also gets
        // 30 narrower and 20 lower, because its right and bottom edges stay where they are.
        for (const auto& c : { Case { "moved", before.getCentre(), before.translated (30, 20) },
                               Case { "resized", before.reduced (2).getTopLeft(), before.withTrimmedLeft (30).withTrimmedTop (20) } })
        {
            mouse.press (c.grip);
            // A stop on the way shows that the distance counts from where the button went down:
            // the sum is (30, 20), not (40, 30).
            mouse.dragTo (c.grip.translated (10, 10));
            mouse.dragTo (c.grip.translated (30, 20));
            expect (control.getBounds() == c.expected && getBounds (node) == before, c.what);

            mouse.release();
            expect (control.getBounds() == c.expected && getBounds (node) == c.expected, c.what);

            // A single undo has to take back the whole drag. It also restores the start that the
            // next case is measured from.
            RUndoManager::get()->undo();
            expect (control.getBounds() == before && getBounds (node) == before, c.what);
        }
    }

    void testPacks()
    {
        beginTest ("the expansion browser lists as many packs as it has room for, until it becomes a preset browser");

        const ScopedHome home;
        ExpansionManager packs;
        packs.expansionsFolder = FileUtil::getExpansionsFolder ("Vantrel", {});

        for (const auto* packName : { "Alpha", "Beta", "Gamma" })
            packs.createExpansion (packName, {}, "1.0", {}, {}, {}, {});

        CanvasFixture f;
        // setProperty() returns the same shared tree, so node still refers to the one on the
        // canvas and the control follows the new size.
        auto node = f.canvas.createExpansionBrowser (10, 10).setProperty (IDs::w, 200, nullptr).setProperty (IDs::h, 150, nullptr);
        auto& control = *f.canvas.findControl (node);

        const auto countButtons = [&]
        {
            // Looks at direct children only, so buttons inside a nested preset browser don't
            // count.
            const auto& children = control.getChildren();
            return (int) std::count_if (children.begin(), children.end(), [] (auto* child)
            {
                return child->isVisible() && dynamic_cast<juce::Button*> (child);
            });
        };

        // Three packs exist, but 200 by 150 pixels have room for two.
        expectEquals (countButtons(), 2);

        node.setProperty (IDs::browserMode, "preset", nullptr);
        expectEquals (countButtons(), 0);
        expectEquals (describe (find<AppPresetBrowser> (control), "Presets"), juce::String ("[Default Preset]"));
    }
};

// The base class's constructor puts each test on JUCE's list, so without this object the test
// would never run.
static BrowserControlTests browserControlTests;
