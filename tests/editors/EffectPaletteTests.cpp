/*
 * Checks the palette's search, then puts each module and a list of templates on a blank design and
 * tests whether their controls are seen and heard. A control counts as heard if two renders of the
 * same phrase, with its link near either end, differ. The rest of the settings are equal in both
 * renders, so a difference can only come from that link. Controls without effect are counted and
 * compared with an expected number.
 */
#include "designer/GUIDesigner.h"
#include "editors/effects/EffectTemplates.h"
#include "editors/effects/palette/FXAssetPanel.h"
#include "editors/effects/palette/PaletteContents.h"
#include "model/links/LinkedValue.h"
#include "tests/editors/EditorScene.h"
#include "tests/support/CanvasFixture.h"

struct EffectPaletteTests final : public juce::UnitTest
{
    EffectPaletteTests() : UnitTest ("Effect palette", "editors") {}

    void runTest() override
    {
        testSearching();
        testModulesAndTemplates();
    }

    /** The names of the list's visible entries. */
    static juce::String getShown (juce::Component& tab)
    {
        juce::StringArray names;

        for (auto* entry : findAll<juce::Viewport> (tab).back()->getViewedComponent()->getChildren())
            if (entry->isVisible())
                names.add (entry->getName());

        return names.joinIntoString (", ");
    }

    static juce::String search (juce::Component& tab, const juce::String& text)
    {
        findChild<juce::TextEditor> (tab).setText (text);
        // The editor reports its new text through a posted message, so the list is filtered only
        // after messages have run.
        runPendingMessages();
        return getShown (tab);
    }

    void testSearching()
    {
        beginTest ("searching finds what a folded header hides");

        FXAssetPanel palette;
        palette.setSize (300, 700);
        auto& components = findChild<ComponentsTab> (palette);

        findChild<juce::Button> (components, "Modulation").triggerClick();
        runPendingMessages();
        // The folded header is followed directly by the next one; its entries are hidden until a
        // search matches them.
        expect (getShown (components).contains ("Delay Division, Modulation, Filter & EQ"));

        expectEquals (search (components, "CHORUS"), juce::String ("Modulation, Chorus Mix, Chorus Rate, Chorus Depth"));
        // EQ Low, EQ Mid and EQ High don't have "gain" in their names, so a search must look at
        // more than what the list shows.
        expectEquals (search (components, "gain"), juce::String ("Filter & EQ, EQ Low, EQ Mid, EQ High, Master, Master Gain"));
        expectEquals (search (components, "xyz"), juce::String());
        expectEquals (search (findChild<ModulesTab> (palette), "tabbed"),
                      juce::String ("3-Band EQ Panel, Modulation FX Rack, Time FX Rack, Full FX Chain"));
    }

    /** A blank interface over a synthesiser without effects. */
    struct Design
    {
        Design()    { setProperties (preset, "synthEnabled=1 synthWaveform=1 attack=0.005 limiterOnOff=0"); }

        // The order of these members matters: the instrument is built on a child of the project,
        // the preset comes from the instrument, and the designer takes all but the preset. It is
        // destroyed first, before what it was given.
        ScopedHome home;
        juce::ValueTree project = CanvasFixture::createProject();
        InstrumentParameters instrument { project.getChildWithName (IDs::INSTRUMENT) };
        juce::ValueTree preset = instrument.getCurrentPreset()->getNode();
        juce::MidiKeyboardState keyboard;
        GUIDesigner designer { project, instrument, keyboard };
    };

    /** With all other controls of the design turned up. */
    static bool isHeard (Design& design, const juce::StringArray& links, const juce::String& link, const juce::String& settings)
    {
        // Each render works on a fresh copy, so neither the design nor the other render is
        // affected.
        const auto render = [&] (float position)
        {
            const auto instrument = design.instrument.getInstrumentState().createCopy();
            const auto preset = instrument.getChildWithName (IDs::PRESET);

            // Thresholds and attacks keep the preset's values unless the settings change them, and
            // times stay near the low end at 0.02.
            for (const auto& other : links)
                if (! other.containsIgnoreCase ("threshold") && ! other.containsIgnoreCase ("attack"))
                    setLinkedValue (preset, other, other.containsIgnoreCase ("time") ? 0.02f : 0.6f);

            // Later writes win: the settings override the common positions, and the tested link
            // comes last so that nothing overrides it.
            setProperties (preset, settings);
            setLinkedValue (preset, link, position);
            return renderPhrase (instrument);
        };

        return soundsDifferent (render (0.02f), render (0.95f));
    }

    void expectWorking (Design& design, const juce::String& moduleName, int numControls, int numDead, const juce::String& settings)
    {
        auto& canvas = design.designer.getCanvas();
        juce::StringArray links, dead;
        int numFound = 0;

        for (auto* control : findAll<DesignControl> (canvas))
            expect (control->isVisible() && canvas.getLocalBounds().contains (control->getBounds()), moduleName);

        for (const auto& control : canvas.getGUIState())
        {
            // Labels and nodes of no known kind aren't counted, as they have no value to be heard.
            if (const auto* kind = findControlKind (control); kind != nullptr && kind->type != ControlType::label)
            {
                ++numFound;
                links.add (control[IDs::linkID]);
            }
        }

        for (const auto& link : links)
        {
            // The division is tested with sync on, and sync with a fixed division. Other links get
            // sync off, so that a free delay time has effect. The leading space separates this
            // from the settings.
            const auto delay = link == "delayDivision" ? " delaySync=1" : link == "delaySync" ? " delayDivision=0" : " delaySync=0";

            if (! isHeard (design, links, link, settings + delay))
                dead.add (link);
        }

        expectEquals (numFound, numControls, moduleName);
        // An exact count, so a dead control that begins to work fails here just as a working one
        // that goes dead. The message lists the dead links.
        expectEquals (dead.size(), numDead, moduleName + ": " + dead.joinIntoString (", "));
    }

    void testModulesAndTemplates()
    {
        // Needed because isHeard doesn't turn thresholds up or down itself: a threshold of -25
        // with a ratio of 4 gives the compressor something to do.
        const juce::String compressing ("compressorThreshold=-25 compressorRatio=4");

        beginTest ("each module's controls are seen and heard");

        for (const auto& module : getFXModuleItems())
        {
            Design design;
            design.designer.getCanvas().itemDropped ({ module.createDragDescription(), nullptr, { 100, 100 } });

            const auto settings = module.name == "Full FX Chain"    ? compressing + " compressorMix=100 driveOnOff=1 "
                                                                                    "filterType=1 delayTimeMSec=50"
                                : module.name == "Compressor Panel" ? compressing + " compressorMix=100"
                                : module.name == "Master Section"   ? juce::String ("eqLowGain=12 eqMidGain=12")
                                                                    : juce::String();

            expectWorking (design, module.name, module.components.size(), module.name == "Bit Crusher Module" ? 3 : 0, settings);
        }

        beginTest ("and each template's, but for effects that don't exist");

        struct Case { const char* name; int numControls, numDead; };

        // Gate, for instance, has five controls, four of them without audible effect. The last two
        // names must place nothing: zero controls also means that no link is rendered. "simple
        // reverb" shows that case matters.
        for (const auto& c : { Case { "Simple Reverb", 5, 1 }, Case { "Simple Delay", 4, 0 }, Case { "Chorus Flanger", 4, 0 },
                               Case { "Compressor", 6, 0 },    Case { "3-Band EQ", 4, 0 },    Case { "Distortion", 3, 0 },
                               Case { "Phaser", 3, 0 },        Case { "Tremolo", 3, 0 },      Case { "Bit Crusher", 3, 2 },
                               Case { "Gate", 5, 4 },          Case { "Channel Strip", 0, 0 }, Case { "simple reverb", 0, 0 } })
        {
            Design design;
            placeEffectTemplate (c.name, design.designer, design.preset);
            expectWorking (design, c.name, c.numControls, c.numDead, compressing);
        }

        beginTest ("a mix that the user has set stays");

        Design design;
        // Set before the template is placed, which must then keep it. It is stored as the text
        // "30", hence the cast below.
        setProperties (design.preset, "tremoloMix=30");
        placeEffectTemplate ("Tremolo", design.designer, design.preset);
        expectEquals ((double) design.preset[IDs::tremoloMix], 30.0);
    }
};

static EffectPaletteTests effectPaletteTests;
