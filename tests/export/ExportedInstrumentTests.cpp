/*
 * Exports instrument projects as plug-ins, loads the results and checks that they play a phrase
 * just as the application does. Both tests take the same path: exportAsOffered goes through the
 * export window and reports the outcome, then expectSound loads the plug-in by its name and
 * compares its output with audio rendered in the program. The reference audio has to be rendered
 * while the samples it needs are still on disk. On Linux the default project's window is also
 * compared with the designer's canvas.
 */
#include "services/FileUtil.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/ExportRun.h"
#include "tests/support/HostWindow.h"
#include "tests/support/InstalledPlugin.h"
#include "tests/support/Messages.h"
#include "tests/support/Phrase.h"
#include "tests/support/RealScreen.h"
#include "tests/support/TestPictures.h"
#include "tests/support/TestProgram.h"

/** What is made on the sample and synthesiser pages leaves the program and plays in a host. */
class ExportedInstrumentTests final : public juce::UnitTest
{
public:
    ExportedInstrumentTests() : UnitTest ("Exported instrument in a host", "export") {}

    void runTest() override
    {
        testDefaultProject();
        testSampler();
    }

private:
    void testDefaultProject()
    {
        beginTest ("the project that a new user finds is exported as it is offered, and looks and sounds as in the program");

        TestProgram program;
        const auto instrument = program.project.getChildWithName (IDs::INSTRUMENT);
        expectEquals (exportAsOffered (program), ExportRun::getSuccess());

        const auto host = expectSound (instrument[IDs::instrumentName],
                                       Phrase::playInApplication (instrument.getChildWithName (IDs::PRESET), Phrase::create()));
       #if JUCE_LINUX
        // expectSound has already recorded the failure, and what follows needs a loaded plug-in.
        if (host->plugin == nullptr)
            return;

        auto& canvas = program.main.getDesigner().getCanvas();
        canvas.setPreviewModeOn (true);
        const auto gui = program.project.getChildWithName (IDs::GUI);
        // Both pictures get the same frames painted over the same places, so the designer's link
        // frames can't count as a difference.
        const auto designed = withoutLinkFrames (TestPictures::takeSnapshot (canvas), gui);
        auto window = std::make_unique<HostWindow> (*host->plugin, juce::Point (50, 50));

        // Each attempt captures the window anew. The sizes are compared first, so pixels are
        // compared only between pictures of equal bounds; less than 1 % of them may differ.
        expect (runMessagesUntil ([&]
        {
            const auto shown = withoutLinkFrames (RealScreen::capture (*window), gui);
            return shown.getBounds() == designed.getBounds() && TestPictures::getShareOfDifferentPixels (designed, shown) < 0.01;
        }), "it doesn't look as designed");

        // The window was built on the plug-in that host owns, so it has to go while that plug-in
        // still exists.
        window.reset();
        runMessages (100); // in debug builds its framework objects to ending before it has told the mouse of that
       #endif
    }

    void testSampler()
    {
        beginTest ("a sampler needs none of its maker's files: two of one name, one from the library, and those of other presets");

        TestProgram program;
        // Held by pointer so that it can be destroyed in the middle of the test, before the
        // plug-in is loaded.
        auto maker = std::make_unique<TestInstrument>();

        const auto addSample = [&] (const char* path, double frequency, int lowestVelocity, int highestVelocity)
        {
            maker->folder.getChildFile (path).getParentDirectory().createDirectory();
            const auto file = maker->writeFile (path, TestInstrument::makeSine (frequency, 44100.0, 44100), 44100.0);
            return maker->addSample (file).setProperty (IDs::velStart, lowestVelocity, nullptr)
                                          .setProperty (IDs::velEnd, highestVelocity, nullptr);
        };

        // The first two names differ only in case and would collide in one folder on a file system
        // that ignores case. Their velocity ranges meet at 63 and 64, so mixing up the two files
        // would put 500 Hz where 300 Hz belongs.
        addSample ("Soft/C3.wav", 300.0, 0, 63);
        addSample ("Loud/c3.wav", 500.0, 64, 127);
        addSample ("Loud/Moved.wav", 700.0, 0, 127);
        addSample ("Lost/C3.wav", 900.0, 0, 127);

        const auto library = FileUtil::getGuiAssetsFolder().getChildFile ("Samples");
        // This sample is no longer where it was when it was added, but a file of its name lies in
        // the library's folder.
        expect (library.createDirectory() && maker->folder.getChildFile ("Loud/Moved.wav").moveFileTo (library.getChildFile ("Moved.wav")));
        expect (maker->folder.getChildFile ("Lost").deleteRecursively());

        // The copy is taken before Second.wav is added, so that sample is missing from the first
        // preset. setProperty changes the maker's own tree, which leaves the synthesiser off in
        // the second copy as well.
        const auto first = maker->getPreset().setProperty (IDs::synthEnabled, false, nullptr).createCopy();
        addSample ("Second.wav", 1100.0, 0, 127);

        auto instrument = program.project.getChildWithName (IDs::INSTRUMENT);
        instrument.setProperty (IDs::instrumentName, "Bells", nullptr);
        // Inserted at 0 and 1, the two come before any preset that the project already has.
        instrument.addChild (first, 0, nullptr);
        instrument.addChild (maker->getPreset().createCopy(), 1, nullptr);

        // Rendered now because the library folder is deleted before the plug-in plays.
        const auto expected = Phrase::playInApplication (first, Phrase::create());
        expectEquals (exportAsOffered (program, true), juce::String (ExportRun::succeededWithWarnings));

        const auto details = program.main.getExportManager().getStatusWindow()->getDetails();
        // The lost sample has to be named in the details, while the moved one must not be, as it
        // can still be found.
        expect (details.contains ("C3.wav") && ! details.contains ("Moved.wav"), details);

        // Both go before the plug-in is loaded, so its sound can't depend on them.
        maker.reset();
        library.deleteRecursively();

        const auto host = expectSound ("Bells", expected);
        const auto samples = juce::File (host->description.fileOrIdentifier).getChildFile ("Contents/Resources/Samples");
        // Five samples were added and the one in Lost was deleted. That leaves C3.wav, c3.wav,
        // Moved.wav and Second.wav, the last used by the second preset alone: 5 - 1 = 4.
        expectEquals (samples.getNumberOfChildFiles (juce::File::findFiles), 4);
    }

    /** The designer draws one around each linked control. */
    static juce::Image withoutLinkFrames (juce::Image picture, const juce::ValueTree& gui)
    {
        // A juce::Image shares its pixels when copied, so this draws into the caller's picture
        // too. Both callers pass a temporary.
        juce::Graphics g (picture);

        for (const auto& control : gui)
            if (control.hasType (IDs::KNOB) || control.hasType (IDs::FADER))
                g.drawRect (getBounds (control), 6);

        return picture;
    }

    // Leaves the fields of the export window as they are and returns the outcome of the run. With
    // missesSamples, a further question is expected after the button is pressed and is answered
    // with Yes.
    juce::String exportAsOffered (TestProgram& program, bool missesSamples = false)
    {
        auto& exporter = program.main.getExportManager();
        const auto folder = program.home.folder.getChildFile ("Exports");
        folder.createDirectory();

        program.main.exportVantrelToPlugin();
        // Answers at once with the folder instead of asking for one, so it must be set before the
        // button is pressed. The folder is captured by value because the function outlives this
        // call.
        exporter.chooseFolder = [folder] (auto onChosen) { onChosen (folder); };
        expect (ExportRun::press ("Build Installer") && (! missesSamples || ExportRun::answer ("Yes")));
        return ExportRun (exporter).finish();
    }

    /** Straight after the host has made it, without a message in between. */
    std::unique_ptr<InstalledPlugin> expectSound (const juce::String& pluginName, const juce::AudioBuffer<float>& expected)
    {
        auto host = std::make_unique<InstalledPlugin> (pluginName);
        expect (host->plugin != nullptr, host->names.joinIntoString (", ") + host->error);
        // Without this, a silent plug-in would match a silent reference and pass.
        expectGreaterThan (expected.getMagnitude (0, Phrase::blockSize), 0.0f);

        if (host->plugin != nullptr)
        {
            // A failed expect doesn't stop the test, hence the condition around these checks.
            expect (host->description.isInstrument && host->plugin->acceptsMidi() && host->plugin->getTotalNumInputChannels() == 0);
            expectLessThan (Phrase::getLargestDifference (expected, Phrase::play (*host->plugin, Phrase::create())), 1.0e-4f);
        }

        // Handed to the caller, who keeps the plug-in loaded for further checks.
        return host;
    }
};

// Constructing it adds it to JUCE's list of unit tests, from which a runner takes it.
static ExportedInstrumentTests exportedInstrumentTests;
