/*
 * Checks how the preset browser finds, files and edits presets, follows the project's style and
 * lays itself out. A Scene puts a browser on a small project; the tests work it by the texts on
 * its buttons, fields and rows, then compare whole columns as text, with brackets around the
 * selected entry. Within a test the parts mostly build on each other, so a change to one shifts
 * what later ones expect. testLayout() needs no Scene, as it asks the layout for its rectangles
 * directly.
 */
#include "library/browsers/presets/PresetBrowserLayout.h"
#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"
#include "services/TreeFiles.h"
#include "tests/browsers/PresetUser.h"

using namespace PresetUser;

struct PresetBrowserTests final : juce::UnitTest
{
    PresetBrowserTests() : UnitTest ("Preset browser", "browsers") {}

    void runTest() override
    {
        testFinding();
        testFiling();
        testStyle();
        testLayout();
    }

    static juce::ValueTree createProject()
    {
        // Empty is a category that no preset is in, which must be listed all the same.
        juce::ValueTree instrument (IDs::INSTRUMENT, { { IDs::selectedPresetIndex, 0 }, { IDs::userPresetCategories, "Empty" } });

        // Init has neither category nor folder and is therefore listed under FACTORY and General.
        // Sub's tags mix case, separators and a repeat, and have to come out as just warm and pad.
        for (const auto& [name, category, folder, tags] : { std::tuple ("Init", "", "", ""),
                                                            std::tuple ("Sub", "Bass", "Deep", "Warm, warm; Pad|"),
                                                            std::tuple ("Growl", "Bass", "Deep", "dirty"),
                                                            std::tuple ("Pluck", "Bass", "Short", ""),
                                                            std::tuple ("Abyss", "Pads", "Deep", "pad") })
            instrument.appendChild (createPresetState (name).setProperty (IDs::presetCategory, category, nullptr)
                                                            .setProperty (IDs::presetFolder, folder, nullptr)
                                                            .setProperty (IDs::presetTags, tags, nullptr), nullptr);

        return { IDs::VANTREL_STATE, {}, { instrument } };
    }

    // The members depend on each other in this order: the instrument works on the project's tree
    // and the browser on the instrument. Swapping them would build one from something that doesn't
    // exist yet.
    struct Scene
    {
        explicit Scene (juce::ValueTree projectToShow = createProject()) : project (std::move (projectToShow))
        {
            browser.setSize (760, 620);
        }

        juce::ValueTree project;
        InstrumentParameters instrument { project.getChildWithName (IDs::INSTRUMENT) };
        AppPresetBrowser browser { instrument, {} };
    };

    void expectListed (Scene& scene, const char* column, const juce::String& wanted)
    {
        expectEquals (describe (scene.browser, column), wanted);
    }

    void testFinding()
    {
        beginTest ("category, folder, tag and search text narrow the presets down");

        struct Case { const char* category; const char* folder; const char* tag; const char* search; const char* found; };

        // Search ignores case and looks beyond the name: DIRT finds Growl by its tag and eep finds
        // two presets by their folder, Deep. It isn't trimmed either, so a single space finds Sub,
        // the only one whose tags contain a space. An empty tag or search text leaves that filter
        // off.
        for (const auto& c : { Case { "FACTORY", "General", "",    "",     "[Init]" },
                               Case { "Empty",   "General", "",    "",     "" },
                               Case { "Bass",    "Deep",    "",    "",     "Sub, Growl" },
                               Case { "ALL",     "Deep",    "",    "",     "Sub, Growl, Abyss" },
                               Case { "ALL",     "Deep",    "pad", "",     "Sub, Abyss" },
                               Case { "ALL",     "Deep",    "pad", "aBy",  "Abyss" },
                               Case { "ALL",     "Deep",    "",    "DIRT", "Growl" },
                               Case { "ALL",     "Deep",    "",    " ",    "Sub" },
                               Case { "Bass",    "Deep",    "",    "eep",  "Sub, Growl" } })
        {
            // Made anew for each case, so that no filter carries over from the one before.
            Scene scene;
            choose (scene.browser, "Categories", c.category);
            choose (scene.browser, "Folders", c.folder);
            choose (scene.browser, "Tags", c.tag);
            type (scene.browser, "Search presets...", c.search);
            expectListed (scene, "Presets", c.found);
        }

        beginTest ("it goes to the selected preset and its first tag; a click changes no sound");

        Scene scene;
        scene.instrument.selectPreset (1);
        // Selecting Sub from outside moves the columns to Bass, Deep and warm without a click in
        // the browser.
        expectListed (scene, "Categories", "ALL, Empty, FACTORY, [Bass], Pads");
        expectListed (scene, "Folders", "[Deep], Short");
        expectListed (scene, "Tags", "dirty, pad, [warm]");
        expectListed (scene, "Presets", "[Sub]");

        // Growl doesn't have the tag warm, which would otherwise keep it out of the list.
        press (scene.browser, "Clear Tag");
        choose (scene.browser, "Presets", "Growl");
        type (scene.browser, "Search presets...", "ro");
        expectListed (scene, "Presets", "[Growl]");
        expectEquals (find<juce::Label> (scene.browser).getText(), juce::String ("Selected: Growl"));
        // Growl is only chosen in the browser; the instrument stays with Sub at index 1.
        expectEquals (scene.instrument.getSelectedPresetIndex(), 1);

        // Unlike the search for presets, this filter trims its text: " A " leaves pad and warm,
        // and drops dirty.
        type (scene.browser, "Filter by tag...", " A ");
        expectListed (scene, "Tags", "pad, warm");

        beginTest ("a tag doesn't hide a preset that is selected elsewhere");

        type (scene.browser, "Search presets...", "");
        choose (scene.browser, "Tags", "warm");
        // Pluck has no tags at all, so the filter has to give way for it to be shown.
        scene.instrument.selectPreset (3);
        expectListed (scene, "Presets", "[Pluck]");
    }

    void testFiling()
    {
        beginTest ("new presets get free names, and are filed the same after reopening");

        Scene scene;

        for (int i = 0; i < 3; ++i)
        {
            // ALL is no place to file a preset in, so each new one goes to USER. Choosing ALL
            // again makes every round start from there.
            choose (scene.browser, "Categories", "ALL");
            press (scene.browser, "New Preset");
        }

        // A second browser on a parsed copy can know only what was stored in the project, not what
        // the first one remembers.
        Scene reopened (parseValueTree (scene.project.toXmlString()));
        expectListed (reopened, "Categories", "ALL, Empty, [USER], FACTORY, Bass, Pads");
        expectListed (reopened, "Folders", "[General]");
        expectListed (reopened, "Presets", "New Preset, New Preset 2, [New Preset 3]");

        beginTest ("a new preset takes the place and the tag that are shown");

        // Abyss is in Pads and Deep and has the tag pad, so the new preset has to get all three,
        // and the next free number with them.
        scene.instrument.selectPreset (4);
        press (scene.browser, "New Preset");
        expectListed (scene, "Presets", "Abyss, [New Preset 4]");
        expectListed (scene, "Tags", "dirty, [pad], warm");

        beginTest ("names of categories and folders can't split or join the stored lists");

        // A bar separates the stored names, so A|B becomes A B, while the quotation mark may stay.
        // ALL and a blank can't be names and turn into New Category and New Category 2. Empty
        // exists already and must not be listed twice.
        for (const auto* typed : { "A|B", "12\" Mix", "ALL", " ", "Empty" })
        {
            press (scene.browser, "New Category");
            answer ("Create", { typed });
        }

        press (scene.browser, "New Folder");
        answer ("Create", { "Later" });
        press (scene.browser, "New Folder");
        // A cancelled name must leave no trace, so Never is missing from the folders below.
        answer ("Cancel", { "Never" });
        choose (scene.browser, "Categories", "ALL");
        expectListed (scene, "Categories", "[ALL], Empty, USER, Pads, A B, 12\" Mix, New Category, New Category 2, FACTORY, Bass");
        expectListed (scene, "Folders", "[General], Deep, Short, Later");

        beginTest ("an edit reaches its preset, also when that has moved meanwhile");

        press (scene.browser, "Clear Tag");
        // A handle to the preset's own tree, which goes on meaning Init after the move, when index
        // 0 belongs to another preset.
        const auto edited = scene.instrument.getInstrumentState().getChild (0);
        doubleClick (scene.browser, "Init");
        // Happens while the dialog is open, so saving by the old index would change the wrong
        // preset.
        scene.instrument.movePresetDown (edited);
        runPendingMessages();
        // The name is trimmed, ALL is refused as a category and becomes USER, and the empty folder
        // becomes General.
        answer ("Save", { " Start ", "ALL", "", "Soft" });
        expectEquals (edited[IDs::presetName].toString(), juce::String ("Start"));
        expectEquals (edited[IDs::presetCategory].toString() + "/" + edited[IDs::presetFolder].toString(), juce::String ("USER/General"));
        expectListed (scene, "Presets", "[Start]");
    }

    void testStyle()
    {
        beginTest ("the project's style shows the details at once, and they save");

        Scene scene;
        // createProject() adds no such child, so this relies on the Scene having put one into the
        // tree.
        auto styles = scene.project.getChildWithName (IDs::DIALOGSTYLES);
        auto& nameEditor = find<juce::TextEditor> (scene.browser, "Preset Name");
        expect (! nameEditor.isVisible());

        styles.setProperty (IDs::presetBrowserShowMetadataEditor, true, nullptr);
        // No messages run in between, so the browser has to react within setProperty() itself.
        expect (nameEditor.isVisible() && nameEditor.getHeight() == 28 && nameEditor.getText() == "Init");

        type (scene.browser, "Category", "Keys");
        press (scene.browser, "Save Metadata");
        // FACTORY is gone because Init was the only preset listed there.
        expectListed (scene, "Categories", "ALL, Empty, [Keys], Bass, Pads");

        styles.removeProperty (IDs::presetBrowserShowMetadataEditor, nullptr);
        expect (! nameEditor.isVisible());

        beginTest ("its colours are what is painted");

        styles.setProperty (IDs::presetBrowserButtonColorNormal, "ff00c000", nullptr);
        // Eight pixels in from the corner keeps the spot off the button's border.
        const auto spot = find<juce::Button> (scene.browser, "Clear Tag").getBounds().reduced (8).getTopLeft();
        const auto painted = scene.browser.createComponentSnapshot (scene.browser.getLocalBounds()).getPixelAt (spot.x, spot.y);
        // The green set above is c0, or 192. Limits of 150 and 60 leave room for some shading, yet
        // a colour of the default style with more blue would fail.
        expect (painted.getGreen() > 150 && painted.getBlue() < 60, painted.toString());
    }

    void testLayout()
    {
        beginTest ("the dialog shrinks with the browser, and the lists keep their share");

        using Area = juce::Rectangle<int>;
        DialogStyleConfig style;

        expect (PresetBrowserLayout ({ 400, 300 }, style).dialog == Area (400, 300));
        // The dialog is centred: 600 less 520 leaves 40 at each side, and 800 less 700 leaves 50
        // above and below.
        expect (PresetBrowserLayout ({ 600, 800 }, style).dialog == Area (40, 50, 520, 700));

        const PresetBrowserLayout usual ({ 760, 620 }, style);
        // Four buttons of 153 with gaps of 6 fill the 630 pixels from 65 to 695, so the last
        // starts at 65 + 3 * 159 = 542.
        expect (usual.rowButtons[3] == Area (542, 163, 153, 24), usual.rowButtons[3].toString());
        // With all columns shown the presets get a third of the 630, which is 210, and end at the
        // same 695.
        expect (usual.lists[3] == Area (485, 219, 210, 336), usual.lists[3].toString());

        style.showNewPresetButton = style.showNewCategoryButton = style.showNewFolderButton = false;
        style.showCategoryColumn = style.showFolderColumn = style.showTagColumn = false;
        const PresetBrowserLayout bare ({ 760, 620 }, style);
        // What remains takes the full width from 65 to 695, while the list keeps its top and
        // height.
        expect (bare.rowButtons[3].getWidth() == 630 && bare.lists[3] == Area (65, 219, 630, 336));

        style.showMetadataEditor = true;
        // 176 / 3 is a whole-number division and gives 58, from which the gap is taken.
        expectEquals (PresetBrowserLayout ({ 520, 360 }, style).lists[3].getHeight(), 176 / 3 - style.sectionGap);
    }
};

static PresetBrowserTests presetBrowserTests;
