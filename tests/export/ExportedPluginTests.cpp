/*
 * Saves a designed project, opens it in the program, exports it as an effect and loads the result
 * in a host. On Linux the test goes on to the plug-in's window: it compares the picture with the
 * design, drags knobs on the screen and measures how the sound changes. A second plug-in then runs
 * beside the first to show that the two don't affect each other. The steps build on one another,
 * since knob positions and the levels measured earlier carry over to later checks. A shorter test
 * exports a project whose interface has no size.
 */
#include "model/IDs.h"
#include "projects/ProjectSaving.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/ExportRun.h"
#include "tests/support/HostWindow.h"
#include "tests/support/InstalledPlugin.h"
#include "tests/support/Messages.h"
#include "tests/support/RealScreen.h"
#include "tests/support/SampledProject.h"
#include "tests/support/SessionWatch.h"
#include "tests/support/TestBundle.h"
#include "tests/support/TestPictures.h"
#include "tests/support/TestProgram.h"

/** What the program is bought for: a designed project becomes a plug-in that a host finds, shows and plays. */
class ExportedPluginTests final : public juce::UnitTest
{
public:
    ExportedPluginTests() : UnitTest ("Exported plug-in in a host", "export") {}

    void runTest() override
    {
        testWithoutSize();
        beginTest ("a saved project is opened and exported, and a host finds the plug-in by its name");

        TestProgram program;
        CanvasFixture design;
        // Both trees are kept because their bounds later tell where to look and drag in the
        // plug-in's window.
        const auto cutoff = addKnob (design, 100, "Filter Cutoff"), delayMix = addKnob (design, 300, "Delay Mix");
        auto preset = design.project.getChildWithName (IDs::INSTRUMENT).getChildWithName (IDs::PRESET);
        preset.setProperty (IDs::filterType, 1, nullptr); // low-pass

        const auto file = program.home.folder.getChildFile ("Saved.vntrl"), folder = program.home.folder.getChildFile ("Exports");
        expect (saveProjectFile (design.project, file) && folder.createDirectory().wasOk());
        program.main.loadProjectFromFile (file.getFullPathName());
        program.waitForReload();

        // the name is still being typed
        juce::Label row;
        row.setBounds (0, 0, 200, 30);
        // A juce::Label calls this when its editor is closed with a changed text, not at each key.
        // Until then the project keeps its former name.
        row.onTextChange = [&]
        {
            program.project.getChildWithName (IDs::INSTRUMENT).setProperty (IDs::instrumentName, row.getText(), nullptr);
        };
        program.main.addAndMakeVisible (row);
        row.showEditor();
        row.getCurrentTextEditor()->setText ("Typed");

        program.main.exportVantrelToPlugin();
        // The editor was still open when the export was started, so the typed name can be here
        // only if the edit was completed first.
        expectEquals (ExportRun::getWindow()->getTextEditorContents ("Plugin Name"), juce::String ("Typed"));
        auto& exporter = program.main.getExportManager();
        ExportRun run (exporter);
        // Echo replaces the typed name, and it is the name by which the bundle and the plug-in are
        // looked up below.
        expect (run.build ("FX Plugin", "Echo", "Acme", folder));
        expectEquals (run.finish(), ExportRun::getSuccess(), exporter.getReport());
        expect (folder.getChildFile ("Echo.vst3/Contents/Resources/ExportMetadata.json").existsAsFile());

        InstalledPlugin host ("Echo");
        expect (host.plugin != nullptr, host.names.joinIntoString (", ") + host.error);

        // The remaining checks use the plug-in, and a failed expect alone wouldn't end the test.
        if (host.plugin == nullptr)
            return;

        expectEquals (host.description.manufacturerName, juce::String ("Acme"));
        expect (! host.description.isInstrument);

       #if JUCE_LINUX
        beginTest ("its window shows the design, and the knobs there change the sound");

        const HostWindow hostWindow (*host.plugin, { 50, 50 });
        design.canvas.setPreviewModeOn (true);
        const auto designed = TestPictures::takeSnapshot (design.canvas);
        // Declared outside the lambda so that the last capture remains for the knob checks.
        juce::Image shown;

        expect (runMessagesUntil ([&]
        {
            shown = RealScreen::capture (hostWindow);
            return shown.getBounds() == designed.getBounds() && TestPictures::getShareOfDifferentPixels (designed, shown) < 0.01;
        }), "it doesn't look as designed");

        for (const auto& knob : { cutoff, delayMix })
        {
            // Missing knobs could fit within the 1 % allowed above. Each knob's area is therefore
            // compared with the equally large area 100 pixels below it, and over 10 % of the
            // pixels must differ.
            const auto area = getBounds (knob);
            expectGreaterThan (TestPictures::getShareOfDifferentPixels (
                                   shown.getClippedImage (area), shown.getClippedImage (area.translated (0, 100))),
                               0.1, "no knob, only background");
        }

        const auto drag = [&] (const juce::ValueTree& knob, int distance) { dragIn (hostWindow, knob, distance); };
        SessionWatch session (*host.plugin);
        // This count is dropped; the one that is checked comes after the drags.
        session.countChanges();

        host.play (1.0); // it starts silently
        const auto open = host.play (2.0);
        // Positive distances go down the screen and turn the cutoff lower. If the open tone were
        // 0.2, the filtered one would have to stay below 0.02.
        drag (cutoff, 150);
        const auto filtered = host.play (2.0);
        // Turned back up before the delay is raised, so that the low cutoff doesn't muffle the
        // echo being measured.
        drag (cutoff, -150);
        drag (delayMix, -150);
        const auto delayed = host.play (2.0);

        expectGreaterThan (open.tone, 0.05f);
        expectLessThan (filtered.tone, 0.1f * open.tone);
        // Before its knob is moved the delay must leave practically no tail, so the tail measured
        // afterwards comes from the drag.
        expectLessThan (open.tail, 0.0001f);
        expectGreaterThan (delayed.tail, 0.01f);
        expectGreaterThan (session.countChanges(), 0, "the host doesn't offer to save");

        beginTest ("another plug-in beside it shows its own interface, and each one's knobs move its own sound only");

        // The copy keeps the bounds of the delay knob, so the gain knob sits at the same place in
        // the other window.
        auto gain = delayMix.createCopy();
        gain.setProperty (IDs::linkID, "Gain", nullptr);
        const auto context = createContext ("Glass", "Acme");
        // A ValueTree is a handle, so this edits the project inside the const context. It has to
        // happen before the bundle is made from that context.
        context.projectState.getChildWithName (IDs::GUI).setProperty (IDs::bgColor, "ff804020", nullptr).appendChild (gain, nullptr);
        const TestBundle bundle (program.home.folder, "Glass", context);
        const auto glass = bundle.load();
        expect (glass != nullptr);

        // Opened 650 pixels below the first window, as both are captured and dragged on the real
        // screen.
        const HostWindow glassWindow (*glass, { 50, 700 });
        // The pixel at 5, 5 lies outside the knob and shows the background. Its colour, set above,
        // tells that this window draws its own design and not the first plug-in's.
        expect (runMessagesUntil ([&] { return RealScreen::capture (glassWindow).getPixelAt (5, 5) == juce::Colour (0xff804020); }));

        drag (cutoff, 150);
        // The limit is looser than the tenth used above: with an open tone of 0.2 it is 0.06
        // instead of 0.02.
        expectLessThan (host.play (2.0).tone, 0.3f * open.tone); // with the echo of what came before
        // The first plug-in's cutoff has just been moved, yet this level must still be 0.25. Only
        // the drag in its own window may bring it below 0.2.
        expectWithinAbsoluteError (TestBundle::measureLevel (*glass), 0.25f, 0.001f);
        dragIn (glassWindow, gain, 50);
        expectLessThan (TestBundle::measureLevel (*glass), 0.2f);
       #endif
    }

private:
    void testWithoutSize()
    {
        beginTest ("a project whose interface has no size is exported too");

        TestProgram program;
        const auto file = program.home.folder.getChildFile ("Saved.vntrl");
        expect (saveProjectFile (createSampledProject(), file));
        program.main.loadProjectFromFile (file.getFullPathName());
        program.waitForReload();

        program.main.exportVantrelToPlugin();
        ExportRun run (program.main.getExportManager());
        expect (run.build ("FX Plugin", "Echo", "Acme", program.home.folder));
        // Success of the export is all that is checked here; the plug-in isn't loaded.
        expectEquals (run.finish(), ExportRun::getSuccess());
    }

   #if JUCE_LINUX
    static void dragIn (const HostWindow& window, const juce::ValueTree& knob, int distance)
    {
        // The drag starts at the knob's centre, in the coordinates of the design, and goes
        // straight up or down.
        const auto middle = getBounds (knob).getCentre();
        RealScreen::drag (window, middle, middle.translated (0, distance));
    }
   #endif

    static juce::ValueTree addKnob (CanvasFixture& design, int x, const char* linkID)
    {
        // The returned tree refers to the knob in the design, so the link set here is saved with
        // the project.
        auto knob = design.canvas.createKnob (x, 100);
        knob.setProperty (IDs::linkID, linkID, nullptr);
        return knob;
    }
};

static ExportedPluginTests exportedPluginTests;
