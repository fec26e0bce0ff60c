#include "model/interface/InterfacePictures.h"
#include "model/interface/InterfaceTree.h"
#include "projects/InterfaceAssets.h"
#include "services/RUndoManager.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/TestPictures.h"

/** Creating, removing and undoing on a real canvas. */
struct CanvasTests final : juce::UnitTest
{
    CanvasTests() : UnitTest ("Designer canvas", "designer") {}

    void runTest() override
    {
        testCreation();
        testDuplicates();
        testRemovalAndUndo();
        testPictures();
        testClearing();
        testTabIds();
        testOpening();
        testPainting();
    }

    void testCreation()
    {
        beginTest ("every kind is created with a layer and a number of its own, and drawn by its control");

        CanvasFixture f;

        for (int round = 0; round < 2; ++round)
        {
            for (int what = 0; what < (int) NewControl::numKinds; ++what)
            {
                const auto node = f.canvas.createControl ((NewControl) what, 20 * what, 10 * what);
                expect (node.getParent() == f.gui && findControlKind (node) != nullptr);
                expect (f.canvas.getLayerName (0).isNotEmpty());
                expect (f.canvas.getChildren().getLast() == f.canvas.findControl (node), "it lies in front");
                expectEquals (f.canvas.getLayerUuid (0), node[IDs::layerID].toString());
                expectEquals (findDisagreement (f.canvas), juce::String(), node.getType().toString());
            }
        }

        juce::StringArray names;

        for (int i = 0; i < f.canvas.getLayerCount(); ++i)
            names.add (f.canvas.getLayerName (i));

        for (const auto* expected : { "Knob 2", "Checkbox 2", "Checkbox 4", "DropDown 1", "Image 1", "Analyzer 2",
                                      "Visual EQ", "Preset Browser", "LED 2" })
            expect (names.contains (expected), expected);

        const auto clamped = f.canvas.createKnob (-20, 5000);
        expect (getBounds (clamped) == juce::Rectangle<int> (0, 546, 54, 54));
        expectEquals ((int) clamped[IDs::knobIndex], 2);
        expectEquals (f.canvas.getActiveLayerIndex(), 0);

        const auto all = withoutNumbers (f.gui);
        RUndoManager::undoLast();
        expect (f.canvas.getControlNodes().empty() && f.canvas.getLayerCount() == 0 && ! RUndoManager::get()->canUndo());
        RUndoManager::redoLast();
        expect (withoutNumbers (f.gui).isEquivalentTo (all));
        expectEquals (findDisagreement (f.canvas), juce::String());
    }

    void testDuplicates()
    {
        beginTest ("a duplicate stands beside its original, on a layer named after it, and undo takes it away");

        CanvasFixture f;
        auto label = f.canvas.createLabel (100, 30);
        label.setProperty (IDs::text, "Gain", nullptr);
        auto panel = f.canvas.createPanelContainer (100, 100);

        struct Case { juce::ValueTree node; int x; const char* layerName; };

        for (const auto& c : { Case { label, 175, "Gain Copy" }, Case { panel, 320, "Panel 1 Copy" } })
        {
            f.canvas.duplicateCompAtIndex (c.node[IDs::compIndex]);
            const auto copy = f.gui.getChild (f.gui.getNumChildren() - 1);

            expect (copy.hasType (c.node.getType()));
            expectEquals ((int) copy[IDs::x], c.x);
            expectEquals (f.canvas.getLayerName (0), juce::String (c.layerName));
            expectEquals (findDisagreement (f.canvas), juce::String());

            if (c.node == panel)
                expect (copy[IDs::panelId] != panel[IDs::panelId]);

            RUndoManager::undoLast();
            expect (! copy.getParent().isValid());
            RUndoManager::redoLast();
            expect (copy.getParent().isValid());
            expectEquals (findDisagreement (f.canvas), juce::String());
        }

        const auto before = f.gui.getNumChildren();

        for (const auto compIndex : { 0, -3, 1000, (int) f.gui.getChildWithName (IDs::LAYERS)[IDs::compIndex] })
            f.canvas.duplicateCompAtIndex (compIndex);

        expectEquals (f.gui.getNumChildren(), before);
    }

    void testRemovalAndUndo()
    {
        beginTest ("a control that undo brings back is there, works, and leaves what can be redone");

        CanvasFixture f;
        std::vector<juce::ValueTree> knobs;

        for (int i = 0; i < 4; ++i)
            knobs.push_back (f.canvas.createKnob (60 * i, 0));

        const auto before = withoutNumbers (f.gui);
        knobs[0].setProperty (IDs::x, 5000, nullptr); // outside, as the inspector allows
        knobs[0].setProperty (IDs::x, 0, nullptr);

        RUndoManager::newTransaction ("Delete");
        f.gui.removeChild (knobs[1], RUndoManager::get());
        f.gui.removeChild (knobs[0], RUndoManager::get());
        expectEquals (findDisagreement (f.canvas), juce::String());
        expectEquals ((int) knobs[3][IDs::knobIndex], 1);

        for (int i = 0; i < 3; ++i)
        {
            RUndoManager::undoLast();
            expectEquals (findDisagreement (f.canvas), juce::String());
            expect (withoutNumbers (f.gui).isEquivalentTo (before));
            expect (RUndoManager::get()->canRedo());

            RUndoManager::redoLast();
            expectEquals (findDisagreement (f.canvas), juce::String());
            expectEquals ((int) f.canvas.getControls (ControlType::knob).size(), 2);
        }
    }

    void testPictures()
    {
        beginTest ("a picture leaves the saved project with its last user, and comes back with it");

        CanvasFixture f;
        f.gui.getOrCreateChildWithName (IDs::IMAGES, nullptr)
            .appendChild ({ "Brass", { { IDs::imageData, "only copy" }, { IDs::imageTime, 1 } } }, nullptr);

        const auto getSaved = [&]
        {
            const auto saved = createSelfContainedCopy (f.project).getChildWithName (IDs::GUI).getChildWithName (IDs::IMAGES);
            return saved.getChildWithName ("Brass")[IDs::imageData].toString();
        };

        auto knob = f.canvas.createKnob (0, 0), button = f.canvas.createButton (60, 0);
        knob.setProperty (IDs::stripImageName, "Brass", nullptr);
        button.setProperty (IDs::offImageName, "Brass", nullptr);

        const auto remove = [&] (const juce::ValueTree& node)
        {
            RUndoManager::newTransaction ("Delete");
            f.gui.removeChild (node, RUndoManager::get());
        };

        remove (knob);
        expectEquals (getSaved(), juce::String ("only copy"), "the button still shows it");
        remove (button);
        expectEquals (getSaved(), juce::String());
        RUndoManager::undoLast();
        expectEquals (getSaved(), juce::String ("only copy"));
        RUndoManager::undoLast();

        beginTest ("replacing a picture changes every control that shows it, but no meter, in one step");

        auto meter = f.canvas.createMeter (200, 0);
        meter.setProperty (IDs::onImageName, "Brass", nullptr);
        f.canvas.replaceAssetGlobally ("Brass", "/pictures/Steel.png");

        expectEquals (knob[IDs::stripImageName].toString(), juce::String ("Steel"));
        expectEquals (button[IDs::offImagePath].toString(), juce::String ("/pictures/Steel.png"));
        expectEquals (button[IDs::onImageName].toString(), juce::String ("default_onButton"));
        expectEquals (meter[IDs::onImageName].toString(), juce::String ("Brass"));
        RUndoManager::undoLast();
        expectEquals (knob[IDs::stripImageName].toString() + button[IDs::offImageName].toString(), juce::String ("BrassBrass"));
    }

    void testClearing()
    {
        beginTest ("clearing without undo empties everything and leaves no step that names what is gone");

        CanvasFixture f;
        f.canvas.createKnob (0, 0);
        f.canvas.duplicateCompAtIndex (f.gui.getNumChildren());
        f.canvas.clearAllComps();

        expectEquals (f.gui.getNumChildren(), 0);
        expect (! RUndoManager::get()->canUndo());
        expectEquals (f.canvas.getNumChildComponents(), 0);

        f.canvas.createKnob (10, 10);
        expectEquals (findDisagreement (f.canvas), juce::String());
    }

    void testTabIds()
    {
        beginTest ("two containers never share tabs, also after one was deleted");

        CanvasFixture f;
        const auto first = f.canvas.createTabbedContainer (0, 0);
        f.canvas.createTabbedContainer (0, 0);
        f.gui.removeChild (first, RUndoManager::get());
        f.canvas.createTabbedContainer (0, 0);

        std::set<juce::String> ids;

        for (const auto& node : f.canvas.getControlNodes())
            for (const auto& tab : node.getChildWithName (IDs::TABS))
                ids.insert (tab[IDs::tabId]);

        expectEquals ((int) ids.size(), 6);
    }

    void testOpening()
    {
        beginTest ("opening a project changes nothing in it, however large its interface");

        auto project = CanvasFixture::createProject();
        auto gui = project.getChildWithName (IDs::GUI);
        gui.setProperty (IDs::guiW, 6000, nullptr);

        for (int i = 0; i < 3; ++i)
            gui.appendChild (createKnobState (i, 0, 2900 * i, 20, 6000, 600), nullptr);

        gui.appendChild (juce::ValueTree ("SOMETHINGNEW"), nullptr);

        const auto before = withoutNumbers (gui);
        CanvasFixture f (project);
        expect (withoutNumbers (gui).isEquivalentTo (before));
        expectEquals (findDisagreement (f.canvas), juce::String());
    }

    void testPainting()
    {
        beginTest ("the grid starts at its offset and is gone in preview; the tint colours the interface");

        CanvasFixture f;
        f.gui.setProperty (IDs::bgImageOnOff, false, nullptr);
        f.gui.setProperty (IDs::bgColor, "ff102030", nullptr);
        f.gui.setProperty (IDs::editorShowGrid, true, nullptr);
        f.gui.setProperty (IDs::editorGridW, 20, nullptr);
        f.gui.setProperty (IDs::editorGridOffsetX, -5, nullptr);

        const juce::Colour plain (0xff102030);
        const auto getPixel = [&] (int x)    { return TestPictures::takeSnapshot (f.canvas).getPixelAt (x, 1); };

        expect (getPixel (15) != plain && getPixel (16) == plain && getPixel (35) != plain);
        f.canvas.setPreviewModeOn (true);
        expect (getPixel (15) == plain);

        f.gui.setProperty (IDs::hueSaturationOn, true, nullptr);
        f.gui.setProperty (IDs::lightness, 100.0, nullptr);
        expect (getPixel (15).getBrightness() > 0.9f);
        f.gui.setProperty (IDs::lightness, -100.0, nullptr);
        expect (getPixel (15).getBrightness() < 0.1f);
    }
};

static CanvasTests canvasTests;
