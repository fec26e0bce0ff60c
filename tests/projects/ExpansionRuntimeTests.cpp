#include "model/instrument/DefaultTrees.h"
#include "model/instrument/TestValues.h"
#include "model/interface/TriedStates.h"
#include "projects/ExpansionRuntime.h"
#include "services/RUndoManager.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestPacks.h"

struct ExpansionRuntimeTests final : public juce::UnitTest
{
    ExpansionRuntimeTests() : juce::UnitTest ("A pack in a project", "projects") {}

    struct Fixture
    {
        Fixture()
        {
            manager.expansionsFolder = home.folder.getChildFile ("Packs");

            for (const auto* presetName : { "One", "Two", "Three" })
                instrument.appendChild (createPresetState (presetName), nullptr);
        }

        juce::String getPresetNames() const
        {
            juce::StringArray names;

            for (const auto& preset : instrument)
                names.add (preset[IDs::presetName]);

            return names.joinIntoString (",");
        }

        ScopedHome home;
        ExpansionManager manager;
        juce::ValueTree instrument { IDs::INSTRUMENT, { { IDs::selectedPresetIndex, 2 } } },
                        gui { IDs::GUI, { { IDs::guiW, 500 } }, { juce::ValueTree (IDs::BUTTON), juce::ValueTree (IDs::IMAGES) } },
                        project { IDs::VANTREL_STATE, {}, { instrument, gui } };
        ExpansionRuntime runtime { project, manager };
    };

    void runTest() override
    {
        testGoingBack();
        testEmptyPack();
        testPaths();
        testOpening();
    }

    void testGoingBack()
    {
        beginTest ("packs replace presets and interface, and going back gives the project as it was");

        Fixture f;
        const auto before = f.project.toXmlString();
        const auto& pads = addTestPack (f.manager, "Pads", {}, { IDs::GUI, { { IDs::guiW, 900 } } });
        pads.savePreset (juce::ValueTree (IDs::PRESET), "1");
        pads.savePreset ({ IDs::INSTRUMENT, {}, { createPresetState ("Inner") } }, "2");
        pads.savePreset (juce::ValueTree ("OTHER"), "3");
        f.gui.setProperty (IDs::guiW, 501, RUndoManager::get()).setProperty (IDs::guiW, 500, nullptr);
        writeTestValues (f.instrument.getChild (2), true); // "Test" is on
        noteStates (f.gui);
        f.gui.getChild (0).setProperty (IDs::toggleState, true, nullptr);

        expect (f.runtime.applyExpansionRuntime (&pads));
        expectEquals (f.getPresetNames() + " " + f.instrument[IDs::selectedPreset].toString(), juce::String (",Inner Preset 1"));
        expect ((int) f.instrument.getChild (1)[IDs::presetIndex] == 1 && (int) f.instrument[IDs::selectedPresetIndex] == 0);
        expectEquals ((int) f.gui[IDs::guiW], 900);
        expect (! RUndoManager::get()->canUndo(), "its steps belong to what is gone");

        f.gui.setProperty (IDs::guiW, 901, nullptr);
        expect (! f.runtime.applyExpansionRuntime (&pads), "it is applied already");
        expect (f.runtime.applyExpansionRuntime (&addTestPack (f.manager, "Keys", { "Piano" })));
        expectEquals (f.getPresetNames() + f.gui[IDs::guiW].toString(), juce::String ("Piano500"), "a pack without a skin");

        f.gui.setProperty (IDs::guiW, 502, nullptr); // the project's own
        expect (f.runtime.applyExpansionRuntime (f.manager.getExpansion (f.manager.findExpansion ("Pads", {}))));
        expectEquals ((int) f.gui[IDs::guiW], 900);

        expect (f.runtime.applyExpansionRuntime (nullptr));
        expectEquals ((int) f.gui[IDs::guiW], 502);
        f.gui.setProperty (IDs::guiW, 500, nullptr);
        expectEquals (f.project.toXmlString(), before);
        expect (! f.runtime.applyExpansionRuntime (nullptr));

        beginTest ("a project that was saved as a copy while a pack was applied stays one");

        f.runtime.applyExpansionRuntime (&addTestPack (f.manager, "Pads", { "Wide" }));
        f.instrument.setProperty (IDs::copyCode, "c1", nullptr);
        f.runtime.applyExpansionRuntime (nullptr);
        expectEquals (f.getPresetNames() + f.instrument[IDs::copyCode].toString(), juce::String ("One,Two,Threec1"));
    }

    void testEmptyPack()
    {
        beginTest ("work done after a pack that brought nothing isn't lost");

        for (const auto goesBackFirst : { false, true })
        {
            Fixture f;
            const auto& empty = addTestPack (f.manager, "Empty", {});
            empty.savePreset (juce::ValueTree ("OTHER"), "other");
            expect (! f.runtime.applyExpansionRuntime (&empty));

            // what such a pack has left in an older project
            f.project.appendChild ({ IDs::EXPANSION_RUNTIME,
                                     { { IDs::selectedExpansionIndex, -1 } },
                                     { juce::ValueTree (IDs::BASE_INSTRUMENT) } },
                                   nullptr);
            f.instrument.appendChild (createPresetState ("Later"), nullptr);

            if (goesBackFirst)
                expect (! f.runtime.applyExpansionRuntime (nullptr));

            f.runtime.applyExpansionRuntime (&addTestPack (f.manager, "Pads", { "Wide" }));
            f.runtime.applyExpansionRuntime (nullptr);
            expectEquals (f.getPresetNames(), juce::String ("One,Two,Three,Later"));
        }
    }

    void testPaths()
    {
        beginTest ("a pack names its own files only");

        Fixture f;
        const auto secret = f.home.createFile ("secret.png").getFullPathName();
        const auto& pack = addTestPack (f.manager, "Pads", {}, { IDs::GUI, { { IDs::bgImagePath, "C:\\Ann\\back.png" } },
                                                                 { { IDs::KNOB, { { IDs::stripImagePath, secret } } },
                                                                   { IDs::IMPORTEDFONT, { { IDs::importedFontPath, secret } } } } });
        pack.savePreset ({ IDs::PRESET, {}, { { IDs::LAYER, {}, { { IDs::SAMPLE, { { IDs::sampleFilePath, "/Users/ann/kick.wav" } } },
                                                                  { IDs::SAMPLE, { { IDs::sampleFilePath, secret } } } } } } }, "Kit");
        const auto picture = f.home.createFile ("Packs/Pads/GUI/Images/back.png"),
                   sample = f.home.createFile ("Packs/Pads/Samples/kick.wav");
        f.runtime.applyExpansionRuntime (&pack);

        const auto getSamplePath = [&] { return f.instrument.getChild (0).getChild (0).getChild (0)[IDs::sampleFilePath].toString(); };
        expectEquals (f.gui[IDs::bgImagePath].toString(), picture.getFullPathName());
        expectEquals (getSamplePath(), sample.getFullPathName());
        expect (! f.project.toXmlString().contains ("secret"));

        beginTest ("opening finds files in a pack that has moved, and leaves the user's own");

        const auto own = f.home.createFile ("back.png").getFullPathName();
        f.gui.setProperty (IDs::bgImagePath, own, nullptr);
        f.gui.getChildWithName (IDs::KNOB).setProperty (IDs::stripImagePath, "/gone/back.png", nullptr); // the pack has a namesake
        pack.folder.moveFileTo (pack.folder.getSiblingFile ("Moved"));
        f.manager.rescan();
        f.runtime.applyPersistedExpansionRuntimeIfNeeded();

        expectEquals (getSamplePath(), f.home.folder.getChildFile ("Packs/Moved/Samples/kick.wav").getFullPathName());
        expectEquals (f.gui[IDs::bgImagePath].toString(), own);
        expectEquals (f.gui.getChildWithName (IDs::KNOB)[IDs::stripImagePath].toString(), juce::String ("/gone/back.png"));
    }

    void testOpening()
    {
        beginTest ("opening selects the recorded pack and no other, and replaces nothing");

        struct Case { const char* node; int selected; bool isOurs; };

        for (const auto& c : { Case { "<EXPANSION_RUNTIME selectedExpansionIndex='0' expansionUuid='b'/>", 1, true },
                               Case { "<EXPANSION_RUNTIME selectedExpansionIndex='0' expansionUuid='b' expansionFolder='B 2'/>", 2, true },
                               Case { "<EXPANSION_RUNTIME selectedExpansionIndex='0' expansionUuid='gone' expansionFolder='A'/>", -1, true },
                               Case { "<EXPANSIONS selectedExpansionIndex='1'/>", 1, true },
                               Case { "<EXPANSIONS colour='red'/>", -1, false } })
        {
            Fixture f;

            for (const auto& [folder, uuid] : { std::pair ("A", "a"), { "B", "b" }, { "B 2", "b" } })
            {
                f.home.createFile ("Packs/" + juce::String (folder) + "/expansion.xml", "<E expansionUuid='" + juce::String (uuid) + "'/>");
                f.home.createFile ("Packs/" + juce::String (folder) + "/Presets/x.xml", "<PRESET/>");
            }

            f.manager.rescan();
            f.manager.selectedIndex = 0;
            auto node = juce::ValueTree::fromXml (c.node);

            if (c.isOurs)
                node.appendChild (juce::ValueTree (IDs::BASE_INSTRUMENT), nullptr);

            f.project.appendChild (node, nullptr);
            f.runtime.applyPersistedExpansionRuntimeIfNeeded();

            expectEquals (f.manager.selectedIndex, c.selected, c.node);
            expectEquals (f.getPresetNames(), juce::String ("One,Two,Three"));
            const auto runtime = f.project.getChildWithName (IDs::EXPANSION_RUNTIME);
            expect (runtime.getChildWithName (IDs::BASE_INSTRUMENT).isValid() == c.isOurs, c.node);
            expect (f.project.getChildWithName (IDs::EXPANSIONS).isValid() != c.isOurs, c.node);
        }
    }
};

static ExpansionRuntimeTests expansionRuntimeTests;
