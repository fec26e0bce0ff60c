/*
 * Drives the saving and pasting of interface templates through the real dialogs: keys go to the
 * window that has the focus, and buttons are pressed on the open message. Each helper runs the
 * message loop until its dialog has closed, so the tests can go on step by step and look at the
 * files and nodes that result. A save asks for a name, may ask about replacing a file, and ends in
 * a template with a picture or in a message. The templates directory is shared between tests, so
 * counts are compared with an earlier count.
 */
#include "model/instrument/SynthModules.h"
#include "model/interface/InterfacePictures.h"
#include "services/FileUtil.h"
#include "services/JsonText.h"
#include "services/RUndoManager.h"
#include "services/TreeFiles.h"
#include "tests/support/CanvasUser.h"
#include "tests/support/Messages.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestPictures.h"

/** Interface templates: saved by their dialog, dropped again. */
struct CanvasTemplateTests final : juce::UnitTest
{
    CanvasTemplateTests() : UnitTest ("Designer canvas: templates", "designer") {}

    void runTest() override
    {
        // The dialogs need a window with keyboard focus. Without one the test ends here, with no
        // expectation made.
        if (! TestPictures::canOpenWindows())
            return;

        testRoundTrip();
        testPictures();
        testRefusals();
        testClosingTheProject();
    }

    static juce::File getFile (const juce::String& fileName)    { return FileUtil::getTemplatesDirectory().getChildFile (fileName); }

    /** Answers the open dialog as the user would. */
    void answer (const juce::String& typed, int key)
    {
        juce::TextEditor* field = nullptr;
        // The lambda runs repeatedly until a text editor has the focus, and leaves that editor in
        // field.
        expect (runMessagesUntil ([&]
        {
            if (auto* dialog = juce::Component::getCurrentlyModalComponent(); dialog != nullptr && ! dialog->hasKeyboardFocus (true))
                dialog->grabKeyboardFocus(); // the window system may be slow to give it

            return (field = dynamic_cast<juce::TextEditor*> (juce::Component::getCurrentlyFocusedComponent())) != nullptr;
        }), "one can type at once");

        // A failed expect does not end the test, so the null case has to leave by itself.
        if (field == nullptr)
            return;

        // Keys sent to the peer take the way of real typing, through the window to whatever has
        // the focus, so a dialog that fails to focus its field is noticed.
        auto* peer = field->getPeer();

        for (const auto character : typed)
            peer->handleKeyPress ((int) character, character);

        // Taken before the key, since afterwards the dialog may be deleted. The SafePointer then
        // turns null, which the wait below accepts as closed.
        const juce::Component::SafePointer dialog (juce::Component::getCurrentlyModalComponent());
        peer->handleKeyPress (juce::KeyPress (key));
        expect (runMessagesUntil ([&] { return dialog == nullptr || ! dialog->isCurrentlyModal(); }));
        // Lets the work that follows the closing run, such as opening the next message: press
        // looks for it once and does not wait.
        runMessages (20);
    }

    /** Presses this button of the question or message that is open. */
    void press (const juce::String& title, const juce::String& button)
    {
        // The cast gives null both when nothing is modal and when the open dialog is no
        // AlertWindow. Either way the test fails with the expected title as its text.
        const juce::Component::SafePointer message (dynamic_cast<juce::AlertWindow*> (juce::Component::getCurrentlyModalComponent()));
        expect (message != nullptr && message->getName() == title, title);

        if (message == nullptr)
            return;

        message->triggerButtonClick (button);
        expect (runMessagesUntil ([&] { return message == nullptr || ! message->isCurrentlyModal(); }));
        runMessages (20);
    }

    // Also closes the message, which would otherwise stay modal and be in the way of the next
    // dialog.
    void expectNothingSaved()    { press ("No template was saved", "OK"); }

    void testRoundTrip()
    {
        beginTest ("a saved template comes back with panels and tabs of its own, and shows in its picture what it holds");

        CanvasFixture f;
        CanvasUser user (f);

        f.gui.setProperty (IDs::bgImageOnOff, false, nullptr);
        f.gui.setProperty (IDs::bgColor, "ff000000", nullptr);

        auto panel = f.canvas.createPanelContainer (100, 100), tabs = f.canvas.createTabbedContainer (100, 300);
        auto onPanel = f.canvas.createKnob (120, 150), onTab = f.canvas.createKnob (120, 350), other = f.canvas.createKnob (500, 300);
        const auto tab = tabs.getChildWithName (IDs::TABS).getChild (0);
        // The links are what makes these knobs members. The ids in them must be replaced when
        // pasting, while the linkID must come through as it is.
        onPanel.setProperty (IDs::parentPanelId, panel[IDs::panelId], nullptr);
        onPanel.setProperty (IDs::linkID, "reverbMix", nullptr);
        onTab.setProperty (IDs::parentTabId, tab[IDs::tabId], nullptr);
        const auto tabId = tab[IDs::tabId].toString();

        for (const auto& node : { panel, tabs, onPanel, onTab })
            f.canvas.selectComponent (node[IDs::compIndex], true);

        int numReports = 0;
        // Counts reports, so that two calls to save with one dialog between them must end in
        // exactly one.
        f.canvas.onTemplatesChanged = [&] { ++numReports; };
        f.canvas.saveSelectionAsTemplate();
        f.canvas.saveSelectionAsTemplate(); // still one dialog
        answer ("  Meter Row ", juce::KeyPress::returnKey);

        // The spaces typed around the name are gone from the file name.
        const auto file = getFile ("Meter Row.vntrlTemplate");
        expect (file.existsAsFile() && numReports == 1);
        // Taking a picture of the selection must not leave the unselected knob hidden.
        expect (f.canvas.findControl (other)->isVisible());

        const auto picture = juce::ImageFileFormat::loadFrom (getFile ("Meter Row.png"));
        expect (picture.getWidth() == 256 && picture.getHeight() == 256);
        // Samples the middle of the left and the top edge. Unless the selection is square, keeping
        // its proportions leaves one of the two margins empty, while stretching would fill both.
        expect (picture.getPixelAt (2, 128).getAlpha() == 0 || picture.getPixelAt (128, 2).getAlpha() == 0, "fitted, not stretched");
        expect (picture.getPixelAt (128, 128).getAlpha() == 255);

        // The first round is undone and the second kept, so the same file is dropped again after
        // an undo.
        for (int round = 0; round < 2; ++round)
        {
            const auto count = f.gui.getNumChildren();
            const auto description = createObject ({ { "source", "TemplateBrowser" }, { "templateFile", file.getFullPathName() } });
            expect (f.canvas.isInterestedInDragSource ({ description, nullptr, {} }));
            f.canvas.itemDropped ({ description, nullptr, { 10, 20 } });

            // The four new nodes are appended in the order panel, tabs, onPanel, onTab, so their
            // indices start at the old count.
            expectEquals (f.gui.getNumChildren(), count + 4);
            const auto newPanel = f.gui.getChild (count), newTabs = f.gui.getChild (count + 1),
                       newOnPanel = f.gui.getChild (count + 2), newOnTab = f.gui.getChild (count + 3);

            // The panel's corner goes from 100, 100 to the drop point 10, 20, and the rest keep
            // their distance to it: the knob at 120, 350 shifts by -90, -80 to 30, 270.
            expect (getBounds (newPanel).getPosition() == juce::Point<int> (10, 20)
                    && getBounds (newOnTab).getPosition() == juce::Point<int> (30, 270));
            // Equal ids would make the new members belong to the old containers as well.
            expect (newPanel[IDs::panelId] != panel[IDs::panelId] && newOnPanel[IDs::parentPanelId] == newPanel[IDs::panelId]);
            expect (newOnTab[IDs::parentTabId] == newTabs.getChildWithName (IDs::TABS).getChild (0)[IDs::tabId]
                    && newOnTab[IDs::parentTabId] != tabId);
            expectEquals (newOnPanel[IDs::linkID].toString(), juce::String ("reverbMix"));
            expectEquals (findDisagreement (f.canvas), juce::String());

            if (round == 0)
            {
                // One undo has to remove all four nodes, not just the last.
                RUndoManager::undoLast();
                expectEquals (f.gui.getNumChildren(), count);
            }
        }

        expect (onPanel[IDs::parentPanelId] == panel[IDs::panelId]);

        beginTest ("a template of a tab's control belongs to the page on which it is dropped");

        // A ValueTree can have only one parent, hence the copy. It still carries the id of the
        // first page, which must be cleared at a point outside the tabs.
        f.canvas.pasteTemplate ({ "Template", {}, { onTab.createCopy() } }, { 520, 340 });
        expect (f.canvas.getControlNodes().back()[IDs::parentTabId].toString().isEmpty(), "beside the tabs");
        tabs.setProperty (IDs::activeTabIndex, 1, nullptr);
        // The copy names the first page, but the second is now active, so the place of the drop
        // has to win over the stored id.
        f.canvas.pasteTemplate ({ "Template", {}, { onTab.createCopy() } }, { 450, 400 });

        const auto onSecondPage = f.canvas.getControlNodes().back();
        expect (onSecondPage[IDs::parentTabId] == tabs.getChildWithName (IDs::TABS).getChild (1)[IDs::tabId]);
        expect (f.canvas.findControl (onSecondPage)->isVisible());

        beginTest ("a control of an older template moves the same module in every preset at once, as after the next opening");

        // An OSC module is added at layer 0 before the paste. The pasted control's link is then
        // expected to come back rewritten, with the ending #1.1 in place of gui_comp_1.
        SynthLayers layers;
        layers.read (f.getCurrentPreset()->getNode());
        layers.addModule (0, "OSC");
        f.canvas.pasteTemplate ({ "Template", {}, { onTab.createCopy().setProperty (IDs::linkID, "layer_0_OSC_layer_0_1_synthPan|gui_comp_1",
                                                                                    nullptr) } }, { 600, 20 });
        expect (f.canvas.getControlNodes().back()[IDs::linkID].toString().endsWith ("#1.1"));
    }

    void testPictures()
    {
        beginTest ("a template brings its pictures into a project that has others of their names");

        const ScopedHome home;
        const auto choose = [&] (CanvasFixture& f, const char* path, juce::Colour colour)
        {
            const auto file = TestPictures::writePicture (home.folder.getChildFile (path), 40, 40, colour);
            auto image = f.canvas.createStaticImage (20, 20);
            image.setProperty (IDs::staticImageName, InterfacePictures (f.gui).take (file), nullptr)
                 .setProperty (IDs::staticImagePath, file.getFullPathName(), nullptr);
            // With the source file gone, the picture can only come from what the project or the
            // template has kept, as staticImagePath now leads nowhere.
            file.deleteFile();
            return image;
        };

        {
            // This project ends with the block, so the red logo lives on only through the
            // template.
            CanvasFixture f;
            f.canvas.selectComponent (choose (f, "a/logo.png", juce::Colours::red)[IDs::compIndex], false);
            f.canvas.saveSelectionAsTemplate();
            answer ("Logo", juce::KeyPress::returnKey);
        }

        CanvasFixture f;
        const auto own = choose (f, "b/logo.png", juce::Colours::blue);
        f.canvas.pasteTemplate (loadValueTree (getFile ("Logo.vntrlTemplate")), { 200, 200 });

        // Both pictures were files named logo.png. If one replaced the other, both controls would
        // show the same colour.
        for (const auto& node : f.canvas.getControlNodes())
            expect (TestPictures::takeSnapshot (*f.canvas.findControl (node)).getPixelAt (10, 10)
                    == (node == own ? juce::Colours::blue : juce::Colours::red));
    }

    void testRefusals()
    {
        beginTest ("nothing is saved without a name, a choice or a size, and nothing else than a template is pasted");

        CanvasFixture f;
        CanvasUser user (f);
        auto knob = f.canvas.createKnob (10, 10);
        // Counts files only, so a folder in the directory makes no difference.
        const auto getNumFiles = [] { return FileUtil::getTemplatesDirectory().getNumberOfChildFiles (juce::File::findFiles); };
        const auto before = getNumFiles();

        const auto save = [&] (const juce::String& typed, int key)
        {
            f.canvas.saveSelectionAsTemplate();
            answer (typed, key);
        };

        // With nothing selected the message comes at once, without a dialog for the name, hence no
        // answer here. The same goes for the width of 0 below.
        f.canvas.saveSelectionAsTemplate();
        expectNothingSaved();
        user.click ({ 30, 30 });
        save ("   ", juce::KeyPress::returnKey);
        expectNothingSaved();
        // Cancelling brings no message, so there is none to press away.
        save ("Cancelled", juce::KeyPress::escapeKey);
        knob.setProperty (IDs::w, 0, nullptr);
        f.canvas.saveSelectionAsTemplate();
        expectNothingSaved();
        expectEquals (getNumFiles(), before);

        knob.setProperty (IDs::w, 54, nullptr);
        save ("~wave", juce::KeyPress::returnKey);
        // Two files for one template: the template itself and its picture.
        expectEquals (getNumFiles(), before + 2, "a name is no path");

        beginTest ("a template is replaced only when the user agrees, and one that can't be written is reported");

        // JUCE takes a leading ~ for the home folder on systems other than Windows. The ./ in
        // front keeps this a child of the templates directory.
        const auto file = FileUtil::getTemplatesDirectory().getChildFile ("./~wave.vntrlTemplate");
        const auto old = file.loadFileAsString();
        // Changes what would be written, so that the file's text tells whether it was replaced.
        knob.setProperty (IDs::x, 40, nullptr);
        save ("~wave", juce::KeyPress::returnKey);
        press ("File already exists", "Cancel");
        expectEquals (file.loadFileAsString(), old);
        save ("~wave", juce::KeyPress::returnKey);
        press ("File already exists", "Replace");
        expect (file.loadFileAsString() != old);

        // A folder that isn't empty stands where the file should go. It counts as existing, so the
        // question comes first, and the write fails only after Replace.
        const auto obstacle = FileUtil::getTemplatesDirectory().getChildFile ("Folder.vntrlTemplate");
        expect (obstacle.getChildFile ("inside").createDirectory());
        save ("Folder", juce::KeyPress::returnKey);
        press ("File already exists", "Replace");
        expectNothingSaved();
        expect (obstacle.deleteRecursively());

        const auto count = f.gui.getNumChildren();
        // Three inputs that must add nothing: a valid tree of another type, an invalid tree, and a
        // template whose children are no controls.
        f.canvas.pasteTemplate (f.project, {});
        f.canvas.pasteTemplate ({}, {});
        f.canvas.pasteTemplate (
            { "Template",
              {},
              { juce::ValueTree (IDs::IMAGES), juce::ValueTree (IDs::LAYERS), juce::ValueTree ("SOMETHING") } },
            {});
        expectEquals (f.gui.getNumChildren(), count);
    }

    void testClosingTheProject()
    {
        beginTest ("the dialog can outlive the canvas");

        // Held by pointer so that the canvas can be destroyed while its dialog is open. The
        // messages run afterwards give a late callback the chance to reach for the canvas, and no
        // dialog may remain modal.
        auto f = std::make_unique<CanvasFixture>();
        f->canvas.saveSelectionAsTemplate();
        runMessages (50);
        f.reset();
        runMessages (50);
        expectEquals (juce::Component::getNumCurrentlyModalComponents(), 0);
    }
};

static CanvasTemplateTests canvasTemplateTests;
