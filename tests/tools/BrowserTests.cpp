/*
 * Drives the picture and template browsers as a user would, through their list rows, drag
 * descriptions, buttons and dialogs, with real files in a home folder made for the test. getNames
 * and drag work on any ListBoxModel, so both browsers share them. What a row's drag description
 * says is what the canvas gets on a drop, so testPictures checks it against CanvasDrops and
 * testTemplates drops it on a canvas. Thumbnails and lists may be updated later, by messages;
 * where that is so, the tests run messages until the result shows.
 */
#include "designer/tools/assets/GuiAssetsBrowser.h"
#include "designer/tools/templates/TemplateDrawer.h"
#include "tests/support/Children.h"
#include "tests/support/FullDisk.h"
#include "tests/support/TestPictures.h"
#include "tests/support/TestProgram.h"

/** Pictures and templates, as the canvas gets them. */
struct BrowserTests final : juce::UnitTest
{
    BrowserTests() : UnitTest ("Asset and template browsers", "tools") {}

    static juce::StringArray getNames (juce::ListBoxModel& list)
    {
        juce::StringArray names;

        for (int i = 0; i < list.getNumRows(); ++i)
            names.add (list.getNameForRow (i));

        return names;
    }

    static juce::var drag (juce::ListBoxModel& list, const juce::String& name)
    {
        // An unknown name has index -1, so the set then holds row -1. testPictures uses this to
        // check that a row that doesn't exist can't be dragged.
        juce::SparseSet<int> rows;
        rows.addRange (juce::Range<int>::withStartAndLength (getNames (list).indexOf (name), 1));
        return list.getDragSourceDescription (rows);
    }

    void runTest() override
    {
        testPictures();
        testImport();
        testTemplates();
    }

    void testPictures()
    {
        beginTest ("a picture's shape and folder say what it is");

        const ScopedHome home;
        const auto root = home.folder.getChildFile ("Images"), backgrounds = home.folder.getChildFile ("Backgrounds");

        struct Case { const char* name; int width, height; const char* kind; int numFrames, frameHeight; };

        // A side that is a whole multiple of the other makes a filmstrip: 6400 / 64 gives 100
        // frames one below the other, 400 / 100 gives 4 side by side. A square is a single
        // picture, and so is 100 by 250, since 2.5 frames make no strip.
        const Case cases[] { { "a.png", 64, 6400, "FilmstripImage", 100, 64 }, { "b.PNG", 400, 100, "FilmstripImage", 4, 100 },
                             { "c.png", 100, 100, "StaticImage", 1, 100 },     { "d.png", 100, 250, "StaticImage", 1, 250 } };

        for (const auto& c : cases)
            TestPictures::writePicture (root.getChildFile (c.name), c.width, c.height);

        TestPictures::writePicture (backgrounds.getChildFile ("sky.png"), 200, 100);
        home.createFile ("Images/e.bmp");

        ImagesBrowserPage page (root, backgrounds);
        page.setSize (300, 400);
        page.setVisible (true);
        expectEquals (getNames (page).joinIntoString (" "), juce::String ("Backgrounds a.png b.PNG c.png d.png"));

        auto& list = findChild<juce::ListBox> (page);
        // A point inside the icon of row 4, d.png. The thumbnail isn't there at once, so the row
        // is drawn again and again until the picture's colour shows.
        const auto icon = list.getRowPosition (4, true).getPosition() + juce::Point (21, 20);
        expect (runMessagesUntil ([&] { return TestPictures::takeSnapshot (list).getPixelAt (icon.x, icon.y) == juce::Colours::magenta; }),
                "no thumbnail");

        for (const auto& c : cases)
        {
            const auto description = drag (page, c.name);
            expect (description["assetKind"] == c.kind && (int) description["numFrames"] == c.numFrames
                     && (int) description["frameHeight"] == c.frameHeight && CanvasDrops::accepts (description), c.name);
        }

        expect (drag (page, "Backgrounds").isVoid() && drag (page, "none").isVoid());

        // Row 0 is the Backgrounds folder, which this opens. At 200 by 100 sky.png would pass for
        // a strip of two frames, but the folder decides. Going back once more than needed has to
        // stay at the top, with its five rows.
        page.returnKeyPressed (0);
        expect (drag (page, "sky.png")["assetKind"] == "BackgroundImage");
        page.goBack();
        page.goBack();
        expectEquals (page.getNumRows(), 5);
    }

    void testImport()
    {
        beginTest ("importing and new folders replace nothing and stay inside the folder");

        const ScopedHome home;
        const auto old = home.createFile ("Images/knob.png", "old");
        ImagesBrowserPage page (old.getParentDirectory(), {});

        page.importFiles ({ home.createFile ("Other/knob.png", "new"), home.createFile ("Other/~.png"),
                            home.createFile ("Other/knob.webp") });

        // JUCE takes .. for the parent folder and, on macOS and Linux, a leading ~ for the user's
        // home, so such names could lead out of Images. Afterwards the home may hold Images and
        // Other, and nothing else.
        for (const auto* folderName : { "  ", "../up", "~", ".." })
            page.createFolder (folderName);

        expectEquals (old.loadFileAsString(), juce::String ("old"));
        expectEquals (old.getParentDirectory().getNumberOfChildFiles (juce::File::findFiles), 3);
        expectEquals (home.folder.getNumberOfChildFiles (juce::File::findFilesAndDirectories), 2);

        beginTest ("a picture that doesn't fit on the disk is named, and leaves nothing behind");

        {
            // The file is written before the disk is made full, and the inner scope ends the
            // shortage right after the import. Its 5000 characters don't fit into 1000.
            const auto large = home.createFile ("Other/large.png", juce::String::repeatedString ("x", 5000));
            const FullDisk disk (1000);
            page.importFiles ({ large });
        }

        auto* alert = dynamic_cast<juce::AlertWindow*> (juce::Component::getCurrentlyModalComponent());
        expect (alert != nullptr && alert->getDescription().contains ("large.png"));
        // Still the three files from before, so no half-written copy of large.png is left.
        expectEquals (old.getParentDirectory().getNumberOfChildFiles (juce::File::findFiles), 3);
    }

    void testTemplates()
    {
        beginTest ("the drawer reads templates when it opens, and remembers that it is open");

        TestProgram program;
        const auto folder = FileUtil::getTemplatesDirectory();
        folder.getChildFile ("Row.vntrlTemplate").replaceWithText ("<Template><KNOB w=\"50\" h=\"50\"/></Template>");
        // A whole project saved with a template's extension: its root is VANTREL_STATE, not
        // Template, so the drawer mustn't list it.
        folder.getChildFile ("Project.vntrlTemplate").replaceWithText ("<VANTREL_STATE/>");
        TestPictures::writePicture (folder.getChildFile ("Row.png"), 8, 8);

        auto& drawer = *program.main.getPages().templateDrawer;
        // A closed drawer doesn't read the folder even when told of a change; opening it does.
        TemplateBrowser::onTemplatesChanged();
        expect (! drawer.isExpanded() && drawer.browser.getNumRows() == 0);

        pressButton (drawer, {});
        expect (getNames (drawer.browser) == juce::StringArray ("Row"));
        // A second drawer comes up open, so the state is kept outside the drawer object.
        expect (TemplateDrawer().isExpanded());

        beginTest ("a template is dropped on the canvas, and a saved one is listed");

        auto& canvas = program.main.getDesigner().getCanvas();
        const auto numControls = canvas.getControlNodes().size();
        canvas.itemDropped ({ drag (drawer.browser, "Row"), nullptr, { 10, 10 } });
        expect (canvas.getControlNodes().size() == numControls + 1);

        canvas.selectComponent (canvas.getControlNodes().back()[IDs::compIndex], false);
        pressButton (*program.main.getPages().alignmentToolbar, "Save as Template");
        findChild<juce::TextEditor> (*juce::Component::getCurrentlyModalComponent()).setText ("Saved");
        TestProgram::answer ("OK");
        // Row and Saved make two; the project file is still left out.
        expect (runMessagesUntil ([&] { return drawer.browser.getNumRows() == 2; }));

        beginTest ("deleting asks, and takes the preview along");

        for (const auto* answer : { "Cancel", "Delete" })
        {
            // On the second turn this shows that Cancel has deleted nothing. The preview is then
            // removed with its template after Delete.
            expect (folder.getChildFile ("Row.png").exists());
            drawer.browser.deleteTemplate (folder.getChildFile ("Row.vntrlTemplate"));
            expect (TestProgram::answer (answer));
        }

        expect (runMessagesUntil ([&] { return getNames (drawer.browser) == juce::StringArray ("Saved"); }));
        expect (! folder.getChildFile ("Row.png").exists());
    }
};

static BrowserTests browserTests;
