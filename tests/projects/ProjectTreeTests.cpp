#include "library/templates/NewProjects.h"
#include "model/IDs.h"
#include "model/instrument/Catalogue.h"
#include "model/instrument/DefaultTrees.h"
#include "model/instrument/InstrumentParameters.h"
#include "projects/ProjectTree.h"
#include "projects/UnsavedChanges.h"
#include "services/FileUtil.h"
#include "services/RUndoManager.h"
#include "services/TreeFiles.h"
#include "tests/support/ScopedHome.h"

struct ProjectTreeTests final : public juce::UnitTest
{
    ProjectTreeTests() : juce::UnitTest ("Replacing projects", "projects") {}

    void runTest() override
    {
        testKinds();
        testReplacing();
        testTemplates();
        testDefaultInterface();
        testUnsavedWork();
    }

    void testKinds()
    {
        beginTest ("current, locked and old projects are told apart");

        struct Case { juce::ValueTree tree; ProjectKind kind; };

        for (const auto& c : { Case { {}, ProjectKind::none },
                               Case { juce::ValueTree ("GUI"), ProjectKind::none },
                               Case { juce::ValueTree ("STATE"), ProjectKind::old },
                               Case { juce::ValueTree ("VANTREL_STATE"), ProjectKind::current },
                               Case { { "VANTREL_STATE", { { "projectIsPublic", "1" } } }, ProjectKind::current },   // as files hold it
                               Case { { "VANTREL_STATE", { { "projectIsPublic", "0" } } }, ProjectKind::locked },
                               Case { { "VANTREL_STATE", { { "projectIsPublic", false } } }, ProjectKind::locked } })
            expect (getProjectKind (c.tree) == c.kind, c.tree.toXmlString());
    }

    /** As preset bars do. */
    struct SelectsNewPresets final : public InstrumentParameters::Listener
    {
        explicit SelectsNewPresets (InstrumentParameters& i) : instrument (i)    { instrument.addListener (this); }
        ~SelectsNewPresets() override                                            { instrument.removeListener (this); }
        void presetAdded (int index) override                                    { instrument.selectPreset (index); }

        InstrumentParameters& instrument;
    };

    void testReplacing()
    {
        beginTest ("an opened project takes the old one's place under the model that the engine holds");

        auto live = createBlankAppState();
        live.appendChild (juce::ValueTree (IDs::EXPANSION_RUNTIME), nullptr);
        InstrumentParameters model { live.getChildWithName (IDs::INSTRUMENT) };
        const SelectsNewPresets presetBar { model };

        RUndoManager::newTransaction ("Edit");
        live.getChildWithName (IDs::INSTRUMENT).setProperty (IDs::instrumentName, "Old", RUndoManager::get());
        live.getChildWithName (IDs::GUI).setProperty (IDs::guiW, 700, RUndoManager::get());

        auto loaded = createBlankAppState();
        auto instrument = loaded.getChildWithName (IDs::INSTRUMENT);

        for (auto* presetName : { "Second", "Third" })
            instrument.appendChild (createPresetState (presetName), nullptr);

        instrument.setProperty (IDs::selectedPresetIndex, 1, nullptr);
        loaded.setProperty (IDs::projectName, "New", nullptr);
        loaded.appendChild (juce::ValueTree (IDs::DIALOGSTYLES), nullptr);
        const auto expected = loaded.toXmlString();

        replaceProjectContent (live, loaded);
        RUndoManager::undoLast();
        expectEquals (live.toXmlString(), expected);
        expectEquals (loaded.toXmlString(), expected);
        expectEquals (model.getNumPresets(), 3);
        expectEquals (model.getCurrentPreset()->getPresetName(), juce::String ("Second"));

        model.getCurrentPreset()->getPresetState().setProperty (IDs::drive, 7.0, nullptr);
        expectEquals ((double) live.getChildWithName (IDs::INSTRUMENT).getChild (1)[IDs::drive], 7.0);

        for (const auto missing : { -1, 3 })
        {
            instrument.setProperty (IDs::selectedPresetIndex, missing, nullptr);
            replaceProjectContent (live, loaded);
            expect (model.getCurrentPreset() != nullptr, "an opened project is never silent for want of a selection");
        }

        replaceProjectContent (live, juce::ValueTree (IDs::VANTREL_STATE));
        expectEquals (model.getNumPresets(), 0);
        addDefaultPresetIfMissing (live);
        addDefaultPresetIfMissing (live);
        expectEquals (model.getNumPresets(), 1);
        expect (model.getCurrentPreset() != nullptr);
        RUndoManager::deleteInstance();
    }

    void testTemplates()
    {
        beginTest ("a user's template keeps its presets");

        auto sequence = createBlankAppState(); // "Sequence Synth": its name names two kinds of defaults
        expect (! templateNeedsPresetDefaults (sequence));

        sequence.setProperty (IDs::professionalTemplateVersion, 23, nullptr);
        expect (! templateNeedsPresetDefaults (sequence));

        sequence.getChildWithName (IDs::INSTRUMENT).removeAllChildren (nullptr);
        expect (templateNeedsPresetDefaults (sequence));

        sequence.removeProperty (IDs::professionalTemplateVersion, nullptr);
        expect (! templateNeedsPresetDefaults (sequence));

        beginTest ("a template is a project or an interface; a locked project is none");

        auto live = createBlankAppState();
        const auto gui = live.getChildWithName (IDs::GUI);
        const auto instrument = live.getChildWithName (IDs::INSTRUMENT).toXmlString();

        expect (replaceWithTemplate (live, { IDs::GUI, { { IDs::guiW, 640 } } }));
        expectEquals ((int) gui[IDs::guiW], 640);
        expectEquals (live.getChildWithName (IDs::INSTRUMENT).toXmlString(), instrument);

        const auto before = live.toXmlString();
        expect (! replaceWithTemplate (live, { IDs::VANTREL_STATE, { { IDs::projectIsPublic, false } } }));
        expect (! replaceWithTemplate (live, juce::ValueTree ("Template")));
        expectEquals (live.toXmlString(), before);

        const ScopedHome home;
        expect (saveValueTree ({ IDs::VANTREL_STATE, {}, { { IDs::GUI, { { IDs::guiW, 640 } } } } },
                               FileUtil::getProjectTemplatesDirectory().getChildFile ("Default.vntrl")));
        const auto fresh = createNewProjectState();
        expectEquals ((int) fresh.getChildWithName (IDs::GUI)[IDs::guiW], 640);
        expect (fresh.getChildWithName (IDs::INSTRUMENT).getNumChildren() == 1);
        RUndoManager::deleteInstance();
    }

    void testDefaultInterface()
    {
        beginTest ("the default interface drives parameters that exist");

        const auto gui = createGreenDefaultAppState().getChildWithName (IDs::GUI);
        juce::Array<juce::Rectangle<int>> taken;

        for (int i = 0; i < gui.getNumChildren(); ++i)
        {
            const auto node = gui.getChild (i);
            const auto link = node[IDs::linkID].toString();
            expect (link.isEmpty() || findCatalogueIndex (link) >= 0, link);

            if (! node.hasProperty (IDs::compIndex))
                continue;

            expectEquals ((int) node[IDs::compIndex], i + 1);
            const juce::Rectangle<int> bounds { node[IDs::x], node[IDs::y], node[IDs::w], node[IDs::h] };
            expect (juce::Rectangle<int> (1000, 600).contains (bounds), node.toXmlString());

            if (node.hasType (IDs::STATICIMAGE))
                continue;

            for (const auto& other : taken)
                expect (! other.intersects (bounds), node.toXmlString());

            taken.add (bounds);
        }

        expect (taken.size() > 20);
    }

    void testUnsavedWork()
    {
        beginTest ("the user's edits count as unsaved work, selecting and playing don't");

        auto project = createGreenDefaultAppState();
        const auto instrument = project.getChildWithName (IDs::INSTRUMENT), gui = project.getChildWithName (IDs::GUI);
        const auto knob = gui.getChildWithName (IDs::KNOB), preset = instrument.getChildWithName (IDs::PRESET);
        const auto images = gui.getChildWithName (IDs::IMAGES);

        struct Case { juce::ValueTree node; const char* property; bool counts; };

        for (const auto& c : { Case { preset, "drive", true }, Case { instrument, "instrumentName", true }, Case { knob, "x", true },
                               Case { knob, "linkID", true }, Case { knob.getChild (0), "linkID", true }, Case { gui, "bgColor", true },
                               Case { gui, "selectedComp", false }, Case { gui, "editorGridW", false }, Case { knob, "componentValue", false }, Case { knob, "toggleState", true },
                               Case { knob, "knobIndex", false }, Case { images, "imageData", false }, Case { project, "projectIsPublic", false },
                               Case { project, "eula", true }, Case { project, "projectName", true } })
            expect (isUnsavedWork (c.node, juce::Identifier (c.property)) == c.counts, c.property);

        expect (isUnsavedWork (gui, juce::ValueTree (IDs::KNOB)));
        expect (isUnsavedWork (preset.getChildWithName (IDs::LAYER), juce::ValueTree (IDs::SAMPLE)));
        expect (! isUnsavedWork (gui, images));
        expect (! isUnsavedWork (images, juce::ValueTree ("knob")));
    }
};

static ProjectTreeTests projectTreeTests;
