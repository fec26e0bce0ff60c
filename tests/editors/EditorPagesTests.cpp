/*
 * Runs the program's main component through page switches, row edits, Connect, clicks on controls
 * and templates, and checks the project tree, the undo history or the sound. Each test builds its
 * own TestProgram, but the undo history is reached through a static accessor, not through the
 * program. Some actions only post messages, so those have to run before the result is read.
 */
#include "controls/visualeq/VisualEQComponent.h"
#include "services/TreeFiles.h"
#include "tests/editors/EditorScene.h"
#include "tests/support/TestProgram.h"

/** The editors in the program's window. */
struct EditorPagesTests final : public juce::UnitTest
{
    EditorPagesTests() : UnitTest ("Editor pages", "editors") {}

    void runTest() override
    {
        testLooking();
        testDisplayRows();
        testConnecting();
        testConnectingAcrossPages();
        testNavigation();
        testTemplates();
    }

    void testLooking()
    {
        beginTest ("looking at the pages is no work to save or undo");

        TestProgram program;
        RUndoManager::get()->clearUndoHistory();

        for (const auto page : { AppNavigation::fxEditorPage, AppNavigation::synthEditorPage })
        {
            program.main.setPage (page);
            runPendingMessages();
            // Guards the checks below: a page that built no rows would leave nothing to save or
            // undo either, and the test would pass for nothing.
            expect (findAll<PropertyRow> (*program.main.getPages().rightDockPanel).size() >= 26);
        }

        expect (! program.main.hasUnsavedWork());
        expect (! RUndoManager::get()->canUndo());
    }

    void testDisplayRows()
    {
        beginTest ("the display rows change the Visual EQ's view");

        TestProgram program;
        auto& canvas = program.main.getDesigner().getCanvas();
        canvas.createControl (NewControl::visualEQ, 10, 10);
        program.main.setPage (AppNavigation::fxEditorPage);

        const auto& view = findChild<Vantrel::GUI::VisualEQComponent> (canvas);
        // A copy, while view refers to the live component, so the checks below compare the present
        // options with those of the start.
        const auto before = view.getOptions();

        for (const auto* label : { "Show Spectrum", "Show Pre EQ", "Show Post EQ", "Show Spectrogram", "Spectrum Opacity", "Glow",
                                   "Glow Intensity" })
        {
            changeRow (findRow (program.main, "VISUAL EQ & SHAPING/" + juce::String (label)));
            expect (view.getOptions() != before, label);
            RUndoManager::undoLast();
            expect (view.getOptions() == before, label);
        }

        // changeRow goes to index 0 only from another index, so this relies on a mode that doesn't
        // start on the first item.
        changeRow (findRow (program.main, "GRAPHIC EQ/Mode")); // to its first item
        expectEquals (view.getOptions().displayMode, 1);
    }

    void testConnecting()
    {
        beginTest ("a knob is connected to an oscillator's Detune, and detunes it after reopening");

        TestProgram program;
        auto& pages = program.main.getPages();
        auto preset = program.main.getCurrentPreset()->getNode();
        preset.copyPropertiesAndChildrenFrom (createPresetState ("Plain"), nullptr);
        pages.synthEditor->createNewLayer ("Lead");
        pages.synthEditor->addModuleToLayer (0, "OSC");
        runPendingMessages();

        const int compIndex = program.main.getDesigner().getCanvas().createKnob (10, 10)[IDs::compIndex];
        program.main.setPage (AppNavigation::synthEditorPage);
        pages.navigation->onConnectToggled (true);
        program.main.getDesigner().getCanvas().selectComponent (compIndex, false);
        findRow (program.main, "OSC/Detune").onPress();
        expect (! pages.rightDockPanel->isConnectArmed());

        const auto file = program.home.folder.getChildFile ("Lead.vntrl");
        expect (saveValueTree (program.project, file));

        // The SafePointer turns null once loading has deleted the old designer, which takes an
        // answer and some messages. Looking for the knob earlier could find the one of the old
        // designer.
        const juce::Component::SafePointer oldDesigner (&program.main.getDesigner());
        program.main.loadProjectFromFile (file.getFullPathName());
        TestProgram::answer ("Don't save");
        expect (runMessagesUntil ([&] { return oldDesigner == nullptr; }));

        auto* knob = program.main.getDesigner().getCanvas().getControls (ControlType::knob).back();
        auto& slider = findChild<juce::Slider> (*knob);
        // Synchronous, so that the linked value is in the project before the player gets its copy.
        slider.setValue (slider.getMaximum(), juce::sendNotificationSync);

        TestInstrument player;
        player.engine.instrumentParameters.loadState (program.project.getChildWithName (IDs::INSTRUMENT).createCopy());
        player.engine.tryOut (AudioModuleManager::synthModule); // as on the synth page; the preset's own oscillator is off
        player.reload();
        // Note 69 is 440 Hz, and 100 cents up is 440 * 2^(1/12) = 466.16 Hz. The last 1024 of the
        // 8192 samples are measured (7168 + 1024 = 8192), away from the note's start. A lost link
        // would leave 440 Hz, far outside the tolerance of 1 Hz.
        const auto sound = player.play (8192, { { 0, TestInstrument::on (69) } });
        expectWithinAbsoluteError (measureFrequency (sound.getReadPointer (0, 7168), 1024, 455.0, 44100.0),
                                   466.16, 1.0, "100 cents up");
    }

    void testConnectingAcrossPages()
    {
        beginTest ("a module's row links while Connect is on and only then, on whichever page it was switched");

        TestProgram program;
        auto& pages = program.main.getPages();
        auto& canvas = program.main.getDesigner().getCanvas();
        const auto knob = canvas.createKnob (10, 10);
        const auto linkBefore = knob[IDs::linkID].toString();
        pages.synthEditor->addModuleToLayer (0, "OSC");
        runPendingMessages();

        // Ends on the synth page whichever page it switched on, because the OSC rows are pressed
        // there.
        const auto switchConnect = [&] (AppNavigation::Page page, bool isOn)
        {
            program.main.setPage (page);
            pages.navigation->onConnectToggled (isOn);
            program.main.setPage (AppNavigation::synthEditorPage);
        };

        // Switched on and the knob selected on one page, switched off on the other: the press must
        // then leave the link alone.
        switchConnect (AppNavigation::synthEditorPage, true);
        canvas.selectComponent (knob[IDs::compIndex], false);
        switchConnect (AppNavigation::fxEditorPage, false);
        findRow (program.main, "OSC/Detune").onPress();
        expectEquals (knob[IDs::linkID].toString(), linkBefore);

        // The reverse: switched on from the effects page, Connect must work for a synth row. The
        // callback is called directly, so this doesn't depend on the selection changing.
        switchConnect (AppNavigation::fxEditorPage, true);
        canvas.onComponentSelected ({}, knob[IDs::compIndex]);
        findRow (program.main, "OSC/Pan").onPress();
        expect (knob[IDs::linkID].toString().contains ("synthPan"));
    }

    void testNavigation()
    {
        beginTest ("a click on a linked control opens its section on the page that the user came from");

        TestProgram program;
        auto& canvas = program.main.getDesigner().getCanvas();
        auto& dock = *program.main.getPages().rightDockPanel;

        program.main.setPage (AppNavigation::fxEditorPage);
        dock.getFXPanel().setAllSectionsOpen (false);
        canvas.onComponentSelected ("Reverb Mix", 1);
        expectEquals (getOpenSections (dock.getFXPanel()), juce::String ("REVERB"));

        program.main.setPage (AppNavigation::synthEditorPage);
        canvas.onComponentSelected ("Filter Cutoff", 1);
        // Only the effects panel's sections were closed beforehand, so CORE can be open here
        // beside the section that the click asks for.
        expectEquals (getOpenSections (dock.getSynthPanel()), juce::String ("CORE, FILTER"));
        expectEquals (getOpenSections (dock.getFXPanel()), juce::String ("REVERB"));
    }

    void testTemplates()
    {
        beginTest ("a template of the palette names the project and adds to the interface, as one undo step");

        TestProgram program;
        auto& canvas = program.main.getDesigner().getCanvas();
        const auto numKnobs = canvas.getControls (ControlType::knob).size();

        // triggerClick posts a message instead of clicking at once, so the four knobs appear only
        // while messages run.
        findChild<juce::Button> (*program.main.getPages().fxAssetPanel, "Gate").triggerClick();
        expect (runMessagesUntil ([&] { return canvas.getControls (ControlType::knob).size() == numKnobs + 4; }));
        expectEquals (program.project[IDs::projectName].toString(), juce::String ("Gate FX"));
        expectEquals ((int) program.main.getCurrentPage(), (int) AppNavigation::fxEditorPage);

        const auto numLayers = canvas.getLayerCount();
        // One undo has to take back knobs, layers and name together. If canUndo() were still true,
        // the template would have left a second step.
        RUndoManager::undoLast();
        expectEquals (canvas.getControls (ControlType::knob).size(), numKnobs);
        expect (canvas.getLayerCount() < numLayers && program.project[IDs::projectName].toString() != "Gate FX"
                && ! RUndoManager::get()->canUndo());
    }
};

// Constructing a juce::UnitTest enters it in the global list that a runner goes through, so the
// tests need this object to run.
static EditorPagesTests editorPagesTests;
