/*
 * Checks the project templates that the program generates: that they are written on a first start,
 * that their layouts are sound, and what becomes of files already in their place. The tests mostly
 * work on project trees from loadTemplate and compare them with tables of expected values; the
 * first and the last also build the main window. Each works in a ScopedHome of its own, so none
 * relies on files that another has written. The expected counts, names and positions describe the
 * generated templates and have to change along with them.
 */
#include "controls/ControlFactory.h"
#include "model/interface/ControlKinds.h"
#include "projects/InterfaceAssets.h"
#include "resources/TemplateAssets.h"
#include "services/PictureFiles.h"
#include "services/RUndoManager.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/TemplateFiles.h"
#include "tests/support/TestProgram.h"

struct TemplateGeneratorTests final : juce::UnitTest
{
    TemplateGeneratorTests() : UnitTest ("Template generator", "templates") {}

    void runTest() override
    {
        testFirstStart();
        testLayouts();
        testStoredFiles();
        testLeftOvers();
        testStartWithoutTemplate();
    }

    // Only files directly in the folder count, not those in folders below.
    static int countFiles (const juce::File& folder, const juce::String& pattern)
    {
        return folder.getNumberOfChildFiles (juce::File::findFiles, pattern);
    }

    // The children of the GUI node that have a known kind; others, such as the list of layers, are
    // left out. A project without a GUI gives an empty list, which testStoredFiles uses to tell
    // projects apart. The trees refer to the project's own nodes.
    static std::vector<juce::ValueTree> getControls (const juce::ValueTree& project)
    {
        const auto gui = project.getChildWithName (IDs::GUI);
        std::vector<juce::ValueTree> controls;
        std::copy_if (gui.begin(), gui.end(), std::back_inserter (controls),
                      [] (const auto& child) { return findControlKind (child) != nullptr; });
        return controls;
    }

    void testFirstStart()
    {
        beginTest ("the first start opens the default template, and writes the others soon after");

        TestProgram program;
        const auto templates = FileUtil::getProjectTemplatesDirectory(), assets = getProfessionalTemplateAssetsDirectory();

        expectEquals ((int) getControls (program.project).size(), 87);
        // The other templates are written while messages run, so the test has to wait for them.
        // The counts after this are checked only once and rely on the wait.
        expect (runMessagesUntil ([&] { return countFiles (templates, "*.vntrl") == 6; }));
        expectEquals (countFiles (templates, "*.png"), 5);
        expectEquals (countFiles (assets, "*.png"), 30);
        expect (FileUtil::getImagesFile().getChildFile ("default_knob.png").existsAsFile());
        // 101 square frames of 128 pixels, one below the other.
        expect (loadPicture (assets.getChildFile ("vantrel_professional_fx_knob.png")).getBounds() == juce::Rectangle (128, 12928));

        const auto meter = loadPicture (assets.getChildFile ("vantrel_professional_synth_vu.png"));
        // Looks 3 pixels inside the right end of the bar, halfway down the frame. The bar starts
        // at 26 and is 204 wide when full, at frame 63. Frame 51 is looked at in x = 26 + 165 - 3
        // = 188, y = 6592, and frame 52 in x = 191, y = 6720.
        const auto getEndOfBar = [&] (int frame)    { return meter.getPixelAt (26 + 204 * frame / 63 - 3, 128 * frame + 64); };
        expect (meter.getBounds() == juce::Rectangle (256, 8192));
        // The colour has to turn exactly between these two frames, at a little over 80 percent of
        // the bar.
        expect (getEndOfBar (51).getGreen() > 200 && getEndOfBar (51).getRed() < 80, "teal");
        expect (getEndOfBar (52).getRed() > 200 && getEndOfBar (52).getGreen() < 80, "red");

        beginTest ("a new project has the first preset selected, and nothing to undo");

        program.main.newProject();
        expectEquals (program.main.getCurrentPreset()->getPresetName(), juce::String ("Aurora Init"));
        // Setting up the project must not leave steps that a user could undo.
        expect (! RUndoManager::get()->canUndo());

        beginTest ("zoomed to fit, the designer shows all of it");

        // The reload has to be over before the designer is measured.
        program.waitForReload();
        auto& designer = program.main.getDesigner();
        designer.fitToScreen();
        // The canvas is converted into the designer's coordinates, which includes the zoom. One
        // pixel less on each side leaves room for rounding.
        expect (designer.getLocalBounds().contains (
            designer.getLocalArea (&designer.getCanvas(), designer.getCanvas().getLocalBounds().reduced (1))));
    }

    void testLayouts()
    {
        const ScopedHome home;
        // What is expected of each template; the type and the first preset show that the right
        // project was loaded, not just one with as many controls.
        struct Case { const char* name; int numControls; const char* firstPreset; const char* pluginType; };

        for (const auto& c : { Case { "Default",                       87,  "Aurora Init",           "instrument" },
                               Case { "Vantrel Synth Showcase",        87,  "Aurora Init",           "instrument" },
                               Case { "Vantrel Synth Template",        87,  "Aurora Init",           "instrument" },
                               Case { "Vantrel FX Showcase",           42,  "Clean Console Starter", "fx" },
                               Case { "Vantrel EQ Mastering Showcase", 87,  "EQ Mastering Init",     "fx" },
                               Case { "Vantrel Advanced EQ Lab",       136, "EQ Mastering Init",     "fx" } })
        {
            beginTest (juce::String (c.name) + " is whole, and nothing in it overlaps or is squeezed");

            const auto project = loadTemplate (c.name);
            const auto layers = project.getChildWithName (IDs::GUI).getChildWithName (IDs::LAYERS);
            const auto controls = getControls (project);

            expectEquals ((int) controls.size(), c.numControls);
            // One layer for each control: together with the search by layerID below, this leaves
            // no room for layers without a control.
            expectEquals (layers.getNumChildren(), c.numControls);
            expectEquals (project[IDs::pluginType].toString(), juce::String (c.pluginType));
            expectEquals (project.getChildWithName (IDs::INSTRUMENT).getChild (0)[IDs::presetName].toString(),
                          juce::String (c.firstPreset));

            // Grows with the loop: each control is held against those before it, so each pair is
            // compared once.
            juce::RectangleList<int> taken;
            int compIndex = 0;

            for (const auto& control : controls)
            {
                // The layer's name also labels the failures. If no layer has this ID, the search
                // gives an invalid tree and the name is empty, which the next check catches.
                const auto what = layers.getChildWithProperty (IDs::layerID, control[IDs::layerID])[IDs::layerName].toString();
                // The numbers must run from 1 without gaps, in the order of the nodes.
                expect (what.isNotEmpty() && (int) control[IDs::compIndex] == ++compIndex, what);
                // 1180 by 680 is the area in which each control has to lie whole.
                expect (juce::Rectangle (1180, 680).contains (getBounds (control)), what);

                // A picture is either a default one, known by its name, or a file that must exist
                // on disk. Kinds without pictures pass.
                for (const auto& picture : findControlKind (control)->images)
                    expect (control[picture.name].toString().startsWith ("default_")
                                || juce::File (control[picture.path]).existsAsFile(),
                            what);

                // These three kinds may share their place with other controls, as a panel does
                // with those on top of it, so they take no part in the search for overlaps.
                if (! control.hasType (IDs::PanelContainer) && ! control.hasType (IDs::STATICIMAGE)
                    && ! control.hasType (IDs::ASSETBROWSER))
                {
                    // For a label the text counts, not the box: boxes may overlap as long as the
                    // words don't, and text that is larger than its box fails as squeezed. For
                    // other controls the area is the box itself, so only the overlap is tested.
                    const auto area = control.hasType (IDs::LABEL) ? getTextArea (control) : getBounds (control);
                    expect (getBounds (control).contains (area) && ! taken.intersectsRectangle (area), what);
                    taken.add (area);
                }
            }
        }

        beginTest ("browsers lie in front, panels behind, and long names are cut");

        // The layers are listed from front to back. Higher numbers mostly lie nearer to the front,
        // so number 1 comes last, at 86; but number 87 is only at position 5, because the browsers
        // have been moved ahead of it.
        const auto layers = loadTemplate ("Default").getChildWithName (IDs::GUI).getChildWithName (IDs::LAYERS);

        for (const auto& [position, compIndex, layerName] : { std::tuple (0, 20, "Expansion Browser"),
                                                         std::tuple (2, 18, "Preset Browser Control"),
                                                         std::tuple (3, 17, "Expansion Browser Control"),
                                                         std::tuple (5, 87, "KEYBOARD"),
                                                         std::tuple (10, 82, "Label - Preset and expansion browsing l..."),
                                                         std::tuple (86, 1, "Panel - LAYERS / CONNECT") })
        {
            expectEquals (layers.getChild (position)[IDs::layerName].toString(), juce::String (layerName));
            // The ID follows the control's number, not its place in the list, so moving a layer
            // must not change it.
            expectEquals (layers.getChild (position)[IDs::layerID].toString(), "template_layer_" + juce::String (compIndex));
        }

        beginTest ("controls show the first preset");

        // The control is found by the parameter it is linked to. The value is read from the
        // template's tree, with no component built, so it must have been stored there to match the
        // preset.
        const auto lowGain = loadTemplate ("Vantrel EQ Mastering Showcase")
                                 .getChildWithName (IDs::GUI)
                                 .getChildWithProperty (IDs::linkID, "veq:band:0:gain");
        expectWithinAbsoluteError ((double) lowGain[IDs::componentValue], 0.56, 0.001);
    }

    /** What the label's text needs at its natural width. */
    static juce::Rectangle<int> getTextArea (const juce::ValueTree& node)
    {
        // Gets its look from the same factory as the program's controls, so that font and text are
        // the real ones.
        juce::Label label;
        ControlFactory::applyLook (label, node);
        const auto lines = juce::StringArray::fromLines (label.getText());
        int width = 0;

        // The widest line decides.
        for (const auto& line : lines)
            width = juce::jmax (width, juce::GlyphArrangement::getStringWidthInt (label.getFont(), line));

        // The text is taken to be centred in the box. Two lines of 15 pixels, 60 wide, in a box of
        // 100 by 40 at the origin give 60 by 30 at (20, 5).
        return getBounds (node).withSizeKeepingCentre (width, lines.size() * (int) label.getFont().getHeight());
    }

    // Puts a file in the place of the Default template, loads the template, and looks at two
    // things: which project came back, and whether the old text is still on disk. Together they
    // tell the three fates apart.
    void testStoredFiles()
    {
        beginTest ("a stored template is kept, replaced or put aside, as its version says and whether the user has changed it");

        const auto toXml = [] (const juce::ValueTree& tree)    { return tree.toXmlString(); };
        // Has no controls, unlike the generated template, so a project that comes back empty shows
        // that the stored file was used.
        const juce::ValueTree own (IDs::VANTREL_STATE, { { IDs::projectName, "Mine" } });
        const auto withVersion = [] (const juce::ValueTree& tree, int version)
        {
            // Works on a copy, so that the same tree can serve several cases; the last check of
            // this test makes sure of it.
            return tree.createCopy().setProperty (IDs::professionalTemplateVersion, version, nullptr);
        };

        // Made in a home of their own, which is gone before the cases set up theirs.
        juce::ValueTree generated, savedUnchanged;
        {
            const ScopedHome home;
            generated = loadTemplate ("Default");
            // Has the content of the generated template, but went through the user's way of
            // saving. Such a file must be put aside even though nothing in it was changed.
            savedUnchanged = createSelfContainedCopy (createUserTemplate (generated));
        }

        auto withoutFingerprint = generated.createCopy();
        // The fingerprint that tells whether a template is still as it was generated.
        withoutFingerprint.removeProperty ("generatedText", nullptr);

        // Taken from the template itself, so the cases hold when the version goes up. The 23 below
        // is fixed, because it stands for files from before the fingerprint.
        const int current = generated[IDs::professionalTemplateVersion], older = current - 1;
        const auto changed = generated.createCopy();
        // One moved control is enough of a change. The child refers to the node in the copy, so
        // the template it was copied from keeps its position.
        changed.getChildWithName (IDs::GUI).getChild (10).setProperty (IDs::x, 1, nullptr);

        // Kept: the stored file is loaded. Replaced: a new template is loaded and the old text is
        // gone. Put aside: a new template is loaded and the old text lives on in another file.
        enum Fate { kept, replaced, putAside };
        struct Case { const char* what; juce::String text; Fate fate; };

        for (const auto& c : { Case { "saved by the user", toXml (createUserTemplate (own)), kept },
                               Case { "newer", toXml (withVersion (own, current + 1)), kept },
                               Case { "older, as generated", toXml (withVersion (generated, older)), replaced },
                               Case { "older, changed by hand", toXml (withVersion (changed, older)), putAside },
                               Case { "saved by the user of an older version",
                                      toXml (withVersion (createUserTemplate (own), older)), putAside },
                               Case { "saved by that user without a change", toXml (withVersion (savedUnchanged, older)), putAside },
                               Case { "generated before there were fingerprints", toXml (withVersion (withoutFingerprint, 23)), replaced },
                               Case { "saved by the user then", toXml (withVersion (savedUnchanged, 23)), putAside },
                               Case { "cut off", toXml (withVersion (own, current)).dropLastCharacters (12), replaced },
                               Case { "without version", toXml (own), putAside },
                               Case { "no project", "<GUI/>", putAside } })
        {
            const ScopedHome home;
            getTemplateFile ("Default").replaceWithText (c.text);
            // The first name for a file put aside is taken, so another has to be found and this
            // one left as it is.
            getTemplateFile ("Default (earlier)").replaceWithText ("taken");
            // Read back because JUCE may change line ends when it writes text, and c.text would
            // then match no file.
            const auto stored = getTemplateFile ("Default").loadFileAsString();

            // 0 stands for an empty project, the user's own, and 1 for one with controls, the
            // generated one.
            expectEquals (getControls (loadTemplate ("Default")).empty() ? 0 : 1, c.fate == kept ? 0 : 1, c.what);
            expectEquals (getTemplateFile ("Default (earlier)").loadFileAsString(), juce::String ("taken"), c.what);

            const auto files = FileUtil::getProjectTemplatesDirectory().findChildFiles (juce::File::findFiles, false, "Default*.vntrl");
            // The old text may be in any file whose name starts with Default, so the test doesn't
            // depend on the name chosen. It must be found unless the file was to be replaced.
            expect (std::any_of (files.begin(), files.end(),
                                 [&] (const auto& file) { return file.loadFileAsString() == stored; })
                        == (c.fate != replaced),
                    c.what);
        }

        expect (! own.hasProperty (IDs::professionalTemplateVersion));
    }

    void testLeftOvers()
    {
        beginTest ("what earlier versions generated among the templates of controls goes, and the user's own stay");

        const ScopedHome home;
        const auto projects = FileUtil::getProjectTemplatesDirectory(), components = FileUtil::getTemplatesDirectory();
        // The version on the GUI node marks a file as generated; the user's own has none.
        const auto generated = "<VANTREL_STATE><GUI professionalTemplateVersion=\"5\"/></VANTREL_STATE>", own = "<Template/>";

        // File, content, and whether it stays. Among the templates of controls, a picture goes
        // together with the generated template of the same name, and stays beside one of the
        // user's own. In the folder of projects the generated file goes, but its picture stays.
        const std::tuple<juce::File, const char*, bool> files[]
        {
            { projects.getChildFile ("Default.vntrlTemplate"), generated, false },
            { projects.getChildFile ("Default.png"), "picture", true },
            { components.getChildFile ("Default.vntrlTemplate"), generated, false },
            { components.getChildFile ("Default.png"), "picture", false },
            { components.getChildFile ("Vantrel FX Showcase.vntrlTemplate"), own, true },
            { components.getChildFile ("Vantrel FX Showcase.png"), "picture", true }
        };

        for (const auto& [file, text, stays] : files)
            file.replaceWithText (text);

        // The clean-up is part of making sure that the templates are there.
        ensureProfessionalTemplates();

        for (const auto& [file, text, stays] : files)
            expect (file.existsAsFile() == stays, file.getFullPathName());
    }

    void testStartWithoutTemplate()
    {
        beginTest ("where no template can be written, the program starts with the built-in project");

        const ScopedHome home;
        const TestProgram::NoDevice noDevice;
        const auto folder = FileUtil::getProjectTemplatesDirectory();
        // A plain file under the folder's name keeps anything from being written inside it, with
        // no need to change permissions.
        folder.deleteRecursively();
        folder.replaceWithText ("a file in the folder's place");

        const auto project = createGreenDefaultAppState();
        const auto numControls = getControls (project).size();
        juce::DocumentWindow window { "Vantrel", juce::Colours::black, juce::DocumentWindow::allButtons };
        MainComponent main (project, window);

        // As many controls on the canvas as in the project, so the built-in one is really shown.
        expectEquals (main.getDesigner().getCanvas().getControlNodes().size(), numControls);
    }
};

// JUCE's UnitTest enters itself into the list of tests when constructed, so this object is all
// that is needed to have them run.
static TemplateGeneratorTests templateGeneratorTests;
