/*
 * Builds small projects in memory, applies the built-in preset defaults to them and checks what
 * comes out: the tree's children, the notes and sound of the presets, and the positions of
 * controls linked to preset values. getInstrument returns a handle that shares its data with the
 * project, so testTrees sees in it what later calls do to the project. Each test makes trees of
 * its own and doesn't depend on the order in runTest. testSound alone goes through a file, to hear
 * what was really saved.
 */
#include "library/templates/TemplatePresets.h"

#include "engine/ArpeggiatorSettings.h"
#include "services/TreeFiles.h"
#include "tests/support/TestInstrument.h"

class TemplatePresetsTests final : public juce::UnitTest
{
public:
    TemplatePresetsTests() : UnitTest ("Template presets", "templates") {}

    void runTest() override
    {
        testSound();
        testArpeggio();
        testTrees();
        testControls();
    }

private:
    static juce::ValueTree createProject()
    {
        return { IDs::VANTREL_STATE, {}, { createInstrumentState(), juce::ValueTree (IDs::GUI) } };
    }

    static juce::ValueTree getInstrument (const juce::ValueTree& project)    { return project.getChildWithName (IDs::INSTRUMENT); }

    void testSound()
    {
        beginTest ("each synth preset of a saved and reopened project sounds, and a chord of four notes stays below full scale");

        auto project = createProject();
        applyProfessionalSynthPresetDefaults (project);

        const juce::TemporaryFile file (".vntrl");
        // TemporaryFile deletes its file when it goes out of scope, so it has to outlive the
        // loadInstrumentFromDisk call below.
        expect (saveValueTree (project, file.getFile()));

        TestInstrument player;
        player.engine.samplerProcessor.loadPreset (getInstrument (loadInstrumentFromDisk (file.getFile())));
        auto& model = player.engine.instrumentParameters;
        expectEquals (model.getNumPresets(), 5);

        for (int i = 0; i < model.getNumPresets(); ++i)
        {
            model.selectPreset (i);
            player.reload();

            for (const auto lowestKey : { 36, 48, 60 })
            {
                std::vector<TestInstrument::Event> events;

                // Each key adds its own on and off, so the list runs 0, 90000, 0, 90000 and isn't
                // in time order.
                for (const auto interval : { 0, 4, 7, 12 })
                    events.insert (events.end(), { { 0, player.on (lowestKey + interval) }, { 90000, player.off (lowestKey + interval) } });

                const auto chord = player.play (96000, events);
                const auto what = model.getPresetNames()[i] + ", key " + juce::String (lowestKey);
                // The level is measured from frame 24000 to 72000, while the keys are still down;
                // the peak is measured over all 96000 frames, so the onset and what follows the
                // release at 90000 count too.
                expectGreaterThan (chord.getRMSLevel (0, 24000, 48000), 0.02f, what);
                expectLessThan (chord.getMagnitude (0, 96000), 1.0f, what);
                player.reload();
            }
        }
    }

    // Numbers of the notes started while 60, 64 and 67 are held for four seconds at 48000 Hz, in
    // one process call. PresetValues can be made from a preset or from a layer's ARP module, which
    // lets testArpeggio compare the two.
    static juce::String playArpeggio (const juce::ValueTree& presetOrModule)
    {
        juce::MidiBuffer keys, played;
        juce::StringArray notes;

        for (const auto key : { 60, 64, 67 })
            keys.addEvent (TestInstrument::on (key), 0);

        constexpr int fourSeconds = 192000;
        const PresetValues::Ptr values (new PresetValues (presetOrModule));
        Arpeggiator arpeggiator;
        arpeggiator.prepare (48000.0, fourSeconds);
        arpeggiator.setSettings (readArpeggiatorSettings (*values));
        arpeggiator.process (keys, played, fourSeconds);

        for (const auto event : played)
            if (event.getMessage().isNoteOn())
                notes.add (juce::String (event.getMessage().getNoteNumber()));

        return notes.joinIntoString (" ");
    }

    void testArpeggio()
    {
        beginTest ("the arpeggio preset and its layer's own arpeggiator stay in step");

        auto project = createProject();
        applyProfessionalSynthPresetDefaults (project);
        const auto preset = getInstrument (project).getChild (3);

        // The three keys climb three octaves, 60 64 67, then 12 and 24 higher, and begin again at
        // 60. Comparing the start alone leaves open how many notes fit into the time.
        expect (playArpeggio (preset).startsWith ("60 64 67 72 76 79 84 88 91 60"), playArpeggio (preset));
        expectEquals (playArpeggio (preset.getChildWithName (IDs::LAYER).getChildWithName (IDs::ARP)), playArpeggio (preset));
    }

    void testTrees()
    {
        beginTest ("presets are replaced, rewritten or left alone as each kind of template wants it");

        auto project = createProject();
        auto instrument = getInstrument (project);
        // The fx_preset has to go and the Notes child has to stay: with five presets that makes 6
        // children. Notes comes first, so the arpeggio, child 3 in testArpeggio, is child 4 here.
        instrument.appendChild (juce::ValueTree ("fx_preset"), nullptr);
        instrument.appendChild (juce::ValueTree ("Notes"), nullptr);
        applyProfessionalSynthPresetDefaults (project);
        expectEquals (instrument.getNumChildren(), 6);
        expect (instrument.getChild (0).hasType ("Notes"));

        const auto arpeggio = instrument.getChild (4).getChildWithName (IDs::LAYER);
        expectEquals (arpeggio.getNumChildren(), 3);
        expectEquals (arpeggio.getChild (2)[IDs::moduleId].toString(), juce::String ("ARP 1"));
        // 0.012f widened to double is not the double 0.012, so the exact comparison needs the same
        // cast.
        expectEquals ((double) instrument.getChild (1)[IDs::attack], (double) 0.012f);

        const auto before = instrument.createCopy();
        applyTemplatePresetDefaults (project, "Sequencer"); // has "EQ" in its name, and presets of its own
        expect (instrument.isEquivalentTo (before));

        instrument.removeAllChildren (nullptr);
        applyTemplatePresetDefaults (project, "My Synth");
        expectEquals (instrument.getNumChildren(), 5);

        // Removing from the end keeps index 3 pointing at the fourth preset. Three presets are
        // left, which the EQ defaults have to bring to four; calling them twice shows that a
        // repeat adds neither presets nor a second visualEQState.
        instrument.removeChild (4, nullptr);
        instrument.removeChild (3, nullptr);
        instrument.setProperty (IDs::selectedPresetIndex, 2, nullptr);
        applyProfessionalEQPresetDefaults (project);
        applyProfessionalEQPresetDefaults (project);
        expectEquals (instrument.getNumChildren(), 4);
        expectEquals ((int) instrument[IDs::selectedPresetIndex], 2);
        expectEquals (project[IDs::pluginType].toString(), juce::String ("fx"));

        for (const auto& preset : instrument)
        {
            int numStates = 0;

            for (const auto& child : preset)
                numStates += child.hasType (IDs::visualEQState) ? 1 : 0;

            expectEquals (numStates, 1);
        }

        applyProfessionalFXPresetDefaults (project);
        expectEquals (instrument.getNumChildren(), 4);
        expectEquals ((double) instrument.getChild (0)[IDs::delayFeedbackPct], 0.0);
    }

    void testControls()
    {
        beginTest ("controls show what the preset says");

        juce::ValueTree preset (IDs::PRESET, { { IDs::filterCutoff, "632.45553" }, { IDs::driveOnOff, 0.6 }, { IDs::synthWaveform, 2 },
                                               { IDs::gain, 99.0 }, { IDs::toggleHybridMode, true } });

        struct Case { const juce::Identifier& type; const char* link; double wanted; };

        // A link may be the parameter's label or its identifier. Text is read as a number, a
        // switch at 0.6 counts as on, index 2 of the choices 0 to 3 gives 2/3, and a gain of 99
        // stops at the top, 1.0.
        for (const auto& c : { Case { IDs::KNOB, "Filter Cutoff", 0.5 },
                               Case { IDs::KNOB, "filterCutoff", 0.5 },
                               Case { IDs::BUTTON, "Drive On/Off", 1.0 },
                               Case { IDs::DROPDOWN, "synthWaveform", 2.0 / 3.0 },
                               Case { IDs::FADER, "gain", 1.0 },
                               Case { IDs::BUTTON, "toggleHybridMode", 1.0 },
                               Case { IDs::METER, "L Out", 0.25 },     // no parameter: keeps its value
                               Case { IDs::KNOB, "", 0.25 } })
        {
            juce::ValueTree control (c.type, { { IDs::linkID, c.link }, { IDs::componentValue, 0.25 } });
            // The temporary GUI tree holds the same node as control, so the new value can still be
            // read after the temporary is gone.
            syncTemplateComponentValuesFromPreset (juce::ValueTree (IDs::GUI, {}, { control }), preset);
            expectWithinAbsoluteError ((double) control[IDs::componentValue], c.wanted, 1.0e-5, c.link);

            if (c.type == IDs::BUTTON)
                expect (control[IDs::toggleState], c.link);
        }
    }
};

static TemplatePresetsTests templatePresetsTests;
