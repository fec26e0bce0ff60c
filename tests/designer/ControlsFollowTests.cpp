#include "controls/ColorUtil.h"
#include "controls/RDropDown.h"
#include "designer/GUIDesigner.h"
#include "designer/controls/ControlPictures.h"
#include "services/FileUtil.h"
#include "services/RUndoManager.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/Messages.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestPictures.h"

/** What a control shows agrees with the project, whoever changes that. */
struct ControlsFollowTests final : juce::UnitTest
{
    ControlsFollowTests() : UnitTest ("Design controls follow the project", "designer") {}

    void runTest() override
    {
        testDropDown();
        testButton();
        testToggleGroup();
        testPictureFiles();
    }

    void testDropDown()
    {
        beginTest ("the list of presets follows them");

        CanvasFixture f;
        auto node = f.canvas.createDropDown (0, 0);
        node.setProperty (IDs::linkID, "Preset Select", nullptr);

        const auto getBox = [&]() -> auto&    { return dynamic_cast<RDropDown&> (*f.canvas.findControl (node)->getChildComponent (0)); };
        const auto getList = [&]
        {
            runPendingMessages();
            juce::String list;

            for (int i = 0; i < getBox().getNumItems(); ++i)
                list << getBox().getItemText (i);

            return list;
        };

        auto instrument = f.project.getChildWithName (IDs::INSTRUMENT);
        instrument.getChild (0).setProperty (IDs::presetName, "A", nullptr);
        expectEquals (getList(), juce::String ("A"));
        instrument.appendChild (instrument.getChild (0).createCopy().setProperty (IDs::presetName, "B", nullptr), nullptr);
        expectEquals (getList(), juce::String ("AB"));
        instrument.moveChild (0, 1, nullptr);
        expectEquals (getList(), juce::String ("BA"));
        instrument.removeChild (0, nullptr);
        expectEquals (getList(), juce::String ("A"));

        beginTest ("the box shows its typeface at once");

        const auto getTypeface = [&]
        {
            return dynamic_cast<juce::Label&> (*getBox().getChildComponent (0)).getFont().getTypefaceName();
        };
        const auto before = getTypeface();
        node.setProperty (IDs::dropDownTypeface, juce::Font::findAllTypefaceNames().strings.getLast(), nullptr);
        expect (getTypeface() != before);
    }

    void testButton()
    {
        beginTest ("a linked button shows its parameter after an undo");

        CanvasFixture f;
        GUIDesigner page (f.project.createCopy(), f.instrument, f.keyboardState);
        auto node = page.getCanvas().createButton (0, 0);
        node.setProperty (IDs::linkID, "driveOnOff", nullptr);
        node.setProperty (IDs::toggleState, true, nullptr); // as undoing the click that switched it off does
        expect (runMessagesUntil ([&] { return ! node[IDs::toggleState]; }));
    }

    void testToggleGroup()
    {
        beginTest ("one panel of a group is visible at most, also after undo and redo");

        CanvasFixture f;
        auto a = f.canvas.createPanelContainer (0, 0), b = f.canvas.createPanelContainer (300, 0);
        a.setProperty (IDs::panelToggleGroup, "pages", nullptr);
        b.setProperty (IDs::panelToggleGroup, "pages", nullptr).setProperty (IDs::visible, false, nullptr);

        RUndoManager::newTransaction ("Show");
        b.setProperty (IDs::visible, true, RUndoManager::get());
        RUndoManager::undoLast();
        a.setProperty (IDs::visible, true, nullptr);
        RUndoManager::redoLast();
        expect (b[IDs::visible] && ! a[IDs::visible]);

        RUndoManager::newTransaction ("Delete");
        f.gui.removeChild (b, RUndoManager::get());
        a.setProperty (IDs::visible, true, nullptr);
        RUndoManager::undoLast();
        expect (b[IDs::visible] && ! a[IDs::visible], "a deleted one returns");

        beginTest ("a panel's colour reads back from the text of a file, however clear it is");

        for (const auto argb : { 0x00000000u, 0x00ffffffu, 0x052a2a2au, 0xff102030u })
            expect (ColorUtil::read (ColorUtil::toStoredNumber (juce::Colour (argb)), juce::Colours::red).getARGB() == argb);
    }

    void testPictureFiles()
    {
        beginTest ("the user's picture comes before an asset of its name, and what is no picture replaces nothing");

        const ScopedHome home;

        const auto write = [] (const juce::File& file, juce::Colour colour)
        {
            file.create();
            juce::FileOutputStream stream (file);
            juce::PNGImageFormat().writeImageToStream (TestPictures::createBox (8, 8, { 8, 8 }, colour), stream);
            return file;
        };

        write (FileUtil::getImagesFile().getChildFile ("off.png"), juce::Colours::red);
        const auto path = write (home.folder.getChildFile ("Documents/off.png"), juce::Colours::blue).getFullPathName();

        CanvasFixture f;
        auto button = f.canvas.createButton (0, 0);
        button.setProperty (IDs::offImageName, "off", nullptr).setProperty (IDs::offImagePath, path, nullptr);
        expect (findControlPicture (button, { IDs::offImageName, IDs::offImagePath }).getPixelAt (4, 4) == juce::Colours::blue);
        expectEquals (button[IDs::offImagePath].toString(), path);

        if (! TestPictures::canOpenWindows())
            return;

        PictureReplacement { "default_onButton", {}, {} }.apply (*f.canvas.findControl (button), button, home.createFile ("a.png", "BM"));
        expectEquals (button[IDs::offImagePath].toString(), path);

        auto& windows = *juce::ModalComponentManager::getInstance();
        expect (runMessagesUntil ([&] { return windows.getNumModalComponents() > 0; }), "it says so");
        windows.cancelAllModalComponents();
        runPendingMessages();
    }
};

static ControlsFollowTests controlsFollowTests;
