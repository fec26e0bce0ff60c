#include "designer/inspector/rows/CategorizedChoicePropertyComponent.h"
#include "designer/inspector/rows/ColorSelectButton.h"
#include "designer/inspector/rows/ImageRows.h"
#include "model/visualeq/VisualEQIDs.h"
#include "projects/ProjectSaving.h"
#include "resources/DefaultAssets.h"
#include "services/TreeFiles.h"
#include "tests/inspector/InspectorFixture.h"
#include "tests/support/TestPictures.h"
#include "widgets/rows/ChoiceRow.h"
#include "widgets/rows/SliderRows.h"
#include "widgets/rows/ToggleRow.h"

/** Works every row of every kind of control. */
struct EveryRowTests final : juce::UnitTest
{
    EveryRowTests() : UnitTest ("Inspector: every row", "inspector") {}

    struct Kind
    {
        NewControl control;
        const char* label; // empty: the interface's own rows
        std::vector<int> rowsInSections;
        juce::StringArray unseen; // rows that a still picture of the canvas doesn't show
    };

    void runTest() override
    {
        const ScopedHome home;
        installDefaultAssets();
        picture = TestPictures::writePicture (home.folder.getChildFile ("my picture.png"), 40, 80);

        const Kind kinds[]
        {
            { NewControl::led,              "",                  { 9, 9 },     { "Snapping On/Off", "Snap to Right", "Snap to Bottom" } },
            { NewControl::knob,             "Knob",              { 6, 3, 3 },  { "Frame Height", "Link to Layer Control", "Layer Control Link" } },
            { NewControl::fader,            "Fader",             { 5, 2, 3 },  { "Link to Layer Control", "Layer Control Link" } },
            { NewControl::button,           "Button",            { 6, 3, 4 },  { "Panel ID", "Toggle Mode", "Control Link" } },
            { NewControl::label,            "Label",             { 6, 3, 4 },  { "Panel ID", "Toggle Mode", "Control Link", "ON/OFF View" } },
            { NewControl::dropDown,         "Drop Down",         { 7, 9, 2 },  { "Popup Color", "Popup Text Color", "Popup Hover Color",
                                                                                 "Popup Hover Text Color" } },
            { NewControl::meter,            "Meter",             { 6, 3, 2 },  { "Meter Range (dB)", "Meter Link" } },
            { NewControl::vuMeter,          "VU Meter",          { 6, 3, 2 },  { "Meter Range (dB)", "Meter Link" } },
            { NewControl::analyzer,         "Analyzer",          { 6, 2 },     {} },
            { NewControl::midiMeter,        "Midi Meter",        { 6, 3, 1 },  {} },
            { NewControl::keyboard,         "Keyboard",          { 6, 7, 1 },  { "Key over Color", "Key Down Color", "Key not mapped Color" } },
            { NewControl::drumPad,          "Drum Pad",          { 6, 5, 2 },  { "Midi Note", "Light Color" } },
            { NewControl::staticImage,      "Static Image",      { 5, 5, 1 },  { "Panel ID" } },
            { NewControl::vendorButton,     "Vendor Button",     { 8, 5, 1 },  { "Vendor Name", "Vendor URL", "Button On Color", "Text On Color" } },
            { NewControl::tabbedContainer,  "Tabbed Container",  { 4, 1 },     {} },
            { NewControl::panelContainer,   "Panel Container",   { 7, 1 },     { "Toggle Group" } },
            { NewControl::visualEQ,         "VisualEQ",          { 6, 6 },     { "Use OpenGL", "Display Mode", "Show Spectrum", "Show Post EQ",
                                                                                 "Enable Glow", "Enable Gradient" } }, // no engine here
            { NewControl::expansionBrowser, "Expansion Browser", { 7, 1, 2 },  { "Panel ID", "Trigger Panel ID" } },
            { NewControl::presetBrowser,    "Preset Browser",    { 7, 16, 42 }, { "Panel ID", "Trigger Panel ID" } }
        };

        for (const auto& kind : kinds)
        {
            beginTest (*kind.label != 0 ? kind.label : "Settings");
            testKind (kind, home.folder.getChildFile ("Project.vntrl"));
        }
    }

    void testKind (const Kind& kind, const juce::File& projectFile)
    {
        InspectorFixture scene;
        scene.project.getOrCreateChildWithName (IDs::DIALOGSTYLES, nullptr); // showing a preset browser would add it, for good
        scene.canvas.createTabbedContainer (590, 290);
        scene.canvas.createPanelContainer (700, 20).setProperty (IDs::visible, false, nullptr); // hides its members

        auto control = scene.canvas.createControl (kind.control, 100, 100);
        control.setProperty (IDs::hueSaturationOn, true, nullptr).setProperty (Vantrel::VisualEQIDs::useOpenGL, false, nullptr);
        scene.gui.setProperty (IDs::editorShowGrid, true, nullptr).setProperty (IDs::hueSaturationOn, *kind.label == 0, nullptr);
        scene.history.clearUndoHistory();
        scene.select (control);
        runMessages (200); // a tint is drawn by a timer, and must be there before the first picture is taken
        expect (! scene.history.canUndo(), "showing wrote something");

        const auto isSettings = *kind.label == 0;
        const auto titles = scene.inspector.getPanel().getSectionNames();
        expectEquals (titles.size(), isSettings ? 2 : 2 + (int) kind.rowsInSections.size());
        expect (isSettings || titles[2] == kind.label + juce::String (" - General"), titles[2]);

        auto rows = findAll<PropertyRow> (scene.inspector);
        std::sort (rows.begin(), rows.end(), [] (auto* a, auto* b) { return a->getScreenY() < b->getScreenY(); });
        rows.erase (rows.begin(), rows.begin() + (isSettings ? 0 : 18));
        std::vector<int> counts;

        for (size_t i = 0; i < rows.size(); ++i)
        {
            if (i == 0 || rows[i]->getParentComponent() != rows[i - 1]->getParentComponent())
                counts.push_back (0);

            ++counts.back();
        }

        expect (counts == kind.rowsInSections);

        for (auto* row : rows)
            testRow (scene, *row, ! kind.unseen.contains (row->getName()) && ! row->getName().startsWith ("PB "));

        // all of them together, through a file
        for (auto* row : rows)
            work (*row);

        const auto shown = describe (scene.inspector);
        expect (saveProjectFile (scene.project, projectFile));

        CanvasFixture reopened (loadInstrumentFromDisk (projectFile));
        UIEditor inspector (reopened.canvas);
        reopened.canvas.selectComponent (control[IDs::compIndex], false);
        inspector.updateProperties();

        const auto shownAgain = describe (inspector);

        for (const auto& line : shown)
            expect (shownAgain.contains (line) || line.startsWith ("PB "), line); // the type has changed too
    }

    void testRow (InspectorFixture& scene, PropertyRow& row, bool isSeen)
    {
        const auto rowName = row.getName();
        auto node = row.getNode();

        // the picture that the row changes has to be the one on show
        if (rowName == "Load On Button")      node.setProperty (IDs::toggleState, true, nullptr);
        if (rowName == "Load Off Button")     node.setProperty (IDs::toggleState, false, nullptr);
        if (rowName == "Background Color")    scene.gui.setProperty (IDs::bgImageOnOff, false, nullptr);
        if (rowName == "Hue/Saturation On")   scene.gui.setProperty (IDs::bgImageOnOff, true, nullptr);

        scene.history.clearUndoHistory();
        scene.gui.setProperty (IDs::title, rowName, &scene.history); // an edit before it, whose step is still open

        const auto copy = [&scene]
        {
            auto project = scene.project.createCopy();
            auto gui = project.getChildWithName (IDs::GUI);
            gui.removeChild (gui.getChildWithName (IDs::IMAGES), nullptr); // keeps what an undo may want back
            return project;
        };
        const auto before = copy();
        const auto lookBefore = getLook (scene);
        const auto shownBefore = describe (row);

        work (row);
        expect (describe (row) != shownBefore, rowName + " shows no change");
        expectEquals (scene.history.getUndoDescription(), "Change " + rowName);

        if (isSeen)
            expect (runMessagesUntil ([&] { return getLook (scene) != lookBefore; }, 5000), rowName + " changes nothing on the canvas");

        RUndoManager::undoLast();
        expect (copy().isEquivalentTo (before), rowName + " is not taken back alone");
        expectEquals (describe (row), shownBefore);
        expect (runMessagesUntil ([&] { return getLook (scene) == lookBefore; }, 5000), rowName + " stays on the canvas");
        expect (scene.history.canRedo(), rowName);
    }

    /** Gives the row another value, through its widget. */
    void work (PropertyRow& row) const
    {
        if (auto* image = dynamic_cast<ImageRow*> (&row))
        {
            image->choose (picture);
        }
        else if (auto* link = dynamic_cast<CategorizedChoicePropertyComponent*> (&row))
        {
            RowUser::choose (link->createMenu(), row.getNode().hasType (IDs::DROPDOWN) ? "Filter Type" : "Filter Cutoff");
        }
        else if (dynamic_cast<ColorSelectButton*> (&row) != nullptr)
        {
            auto& selector = RowUser::openPicker (row);
            selector.setCurrentColour (juce::Colours::blue, juce::sendNotificationSync);
            selector.setCurrentColour (juce::Colour (0xff12c456));
            RowUser::closePicker();
        }
        else if (auto* choice = dynamic_cast<ChoiceRow*> (&row))
        {
            auto& box = choice->getComboBox();
            const auto last = box.getNumItems() - 1;
            box.setSelectedItemIndex (box.getSelectedItemIndex() == last ? 0 : last, juce::sendNotificationSync);
        }
        else if (auto* toggle = dynamic_cast<ToggleRow*> (&row))
        {
            toggle->getButton().triggerClick();
        }
        else if (auto* sliderRow = dynamic_cast<SliderRow*> (&row))
        {
            auto& slider = sliderRow->getSlider();
            const auto value = slider.proportionOfLengthToValue (0.13);

            if (slider.isTwoValue())
                slider.setMaxValue (slider.proportionOfLengthToValue (0.4), juce::sendNotificationSync);
            else
                slider.setValue (slider.getValue() > slider.proportionOfLengthToValue (0.3) ? value
                                                                                            : slider.getMaximum(),
                                 juce::sendNotificationSync);
        }
        else
        {
            RowUser::type (row, "77");
        }

        runPendingMessages();
    }

    /** What the user reads in it. */
    static juce::String describe (PropertyRow& row)
    {
        auto text = row.getName() + ":";

        for (auto* label : findAll<juce::Label> (row))           text << label->getText();
        for (auto* choice : findAll<ColourChoice> (row))         text << choice->getColour().toString();
        for (auto* button : findAll<juce::Button> (row))         text << button->getButtonText() << (int) button->getToggleState();

        return dynamic_cast<LoadBGButton*> (&row) != nullptr ? text + row.getStoredValue().toString() : text;
    }

    static juce::StringArray describe (UIEditor& inspector)
    {
        juce::StringArray lines;

        for (auto* row : findAll<PropertyRow> (inspector))
            lines.add (describe (*row));

        return lines;
    }

    /** The pixels around the control. The page would give the canvas the interface's size. */
    static juce::MemoryBlock getLook (InspectorFixture& scene)
    {
        scene.canvas.setSize (scene.gui[IDs::guiW], scene.gui[IDs::guiH]);

        const auto image = scene.canvas.createComponentSnapshot ({ 520, 420 });
        const juce::Image::BitmapData pixels (image, juce::Image::BitmapData::readOnly);
        return { pixels.data, pixels.size };
    }

    juce::File picture;
};

static EveryRowTests everyRowTests;
