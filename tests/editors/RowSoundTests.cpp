#include "model/visualeq/VisualEQLinking.h"
#include "tests/editors/EditorScene.h"

/** No row is dead, and each is an undo step of its own. */
struct RowSoundTests final : public juce::UnitTest
{
    RowSoundTests() : UnitTest ("Rows and the sound", "editors") {}

    /** What has to be on for the rows whose path begins so. Every line that fits counts. */
    struct Condition
    {
        const char* path;
        const char* preset = "";
        const char* ownNode = "";
        const char* visualEQ = ""; // link ids, with where their controls stand
        double seconds = 0.4;
    };

    const std::vector<Condition> conditions
    {
        { "DRIVE/",                     "driveOnOff=1 drive=12" },
        { "FILTER/",                    "filterType=1 filterCutoff=800" },
        { "CHORUS/",                    "chorusMix=40" },
        { "PHASER/",                    "phaserMix=40" },
        { "DELAY/",                     "delayMix=40 delayTimeMSec=50" },
        { "DELAY/Division",             "delaySync=1 delayDivision=13" },
        { "REVERB/",                    "reverbMix=40" },
        { "CONVOLUTION REVERB/",        "convReverbMix=40" },
        { "EQUALIZER/",                 "eqLowGain=6 eqMidGain=6 eqHighGain=6" },
        { "DISTORTION/",                "distInputGain=6 distFilterGain=6" },
        { "LIMITER/",                   "eqLowGain=12 eqMidGain=12" },
        { "COMPRESSOR/",                "compressorMix=100 compressorThreshold=-25 compressorRatio=4" },
        { "VISUAL EQ & SHAPING/Enabled", "", "", "veq:band:2:gain=0.8" },
        { "VISUAL EQ & SHAPING/Dynamic", "", "", "veq:dynamic:on=1 veq:dynamic:frequency=0.5 veq:dynamic:threshold=0.5 "
                                                 "veq:dynamic:range=1 veq:dynamic:release=0.3" },
        { "VISUAL EQ & SHAPING/Crossover", "", "", "veq:mb:bands=1" },
        { "VISUAL EQ & SHAPING/Transient", "decay=0.1 sustain=0.3", "", "veq:transient:on=1 veq:transient:attack=0.9 veq:transient:sustain=0.2" },
        { "PARAMETRIC EQ/Enabled",      "", "", "veq:band:2:gain=0.8" },
        { "PARAMETRIC EQ/Band",         "", "gain=9" },
        { "PARAMETRIC EQ/Band 1 Q",     "", "type=0" }, // a shelf has none
        { "PARAMETRIC EQ/Band 5 Q",     "", "type=0" },
        { "GRAPHIC EQ/",                "", "", "veq:graphic:5=0.9" },

        { "CORE/Glide Time",            "synthMode=0" },
        { "ENVELOPE/",                  "attack=0.01 decay=0.1 sustain=0.5" },
        { "EFFECTS/Drive",              "driveOnOff=1 drive=12" },
        { "EFFECTS/Chorus",             "chorusMix=40" },
        { "EFFECTS/Delay",              "delayMix=40 delayTimeMSec=50" },
        { "EFFECTS/Delay Division",     "delaySync=1 delayDivision=13" },
        { "EFFECTS/Reverb",             "reverbMix=40" },
        { "OUTPUT/Limiter",             "eqLowGain=12 eqMidGain=12" },

        { "OSC/Pulse Width",            "", "synthWaveform=2" },
        { "OSC/Spread",                 "", "synthUnison=2" },
        { "LFO/",                       "", "lfoRouting=1 lfoDepth=40" },
        { "ARP/",                       "", "arpEnabled=1 arpSpeed=20 arpMode=1", "", 0.8 }
    };

    static bool isSoundRow (const juce::String& path)
    {
        const juce::StringArray storedOnly { "EQUALIZER/Low Q", "EQUALIZER/High Q", "COMPRESSOR/Knee" };
        const juce::StringArray display { "Display Mode", "Mode", "Show Spectrum", "Show Pre EQ", "Show Post EQ", "Show Spectrogram",
                                          "Spectrum Opacity", "Glow", "Glow Intensity" };

        return ! storedOnly.contains (path) && ! display.contains (path.fromLastOccurrenceOf ("/", false, false));
    }

    /** Returns how long to listen. */
    double switchOn (const juce::ValueTree& preset, const PropertyRow& row) const
    {
        auto seconds = 0.0;

        for (const auto& condition : conditions)
        {
            if (! getPath (row).startsWith (condition.path))
                continue;

            setProperties (preset, condition.preset);
            setProperties (row.getNode(), condition.ownNode);
            seconds = juce::jmax (seconds, condition.seconds);

            for (const auto& link : juce::StringArray::fromTokens (condition.visualEQ, false))
                Vantrel::VisualEQLinking::setControlValue (preset, link.upToFirstOccurrenceOf ("=", false, false),
                                                           link.fromFirstOccurrenceOf ("=", false, false).getFloatValue());
        }

        return juce::jmax (seconds, 0.4);
    }

    /** Keeps the nodes, which the rows are bound to. */
    static void restore (juce::ValueTree node, const juce::ValueTree& earlier)
    {
        node.copyPropertiesFrom (earlier, nullptr);

        for (int i = 0; i < node.getNumChildren(); ++i)
            restore (node.getChild (i), earlier.getChild (i));
    }

    void tryRows (EditorScene& scene, juce::Component& panel, int numRows)
    {
        const auto& tree = scene.instrument.tree;
        const auto plain = tree.createCopy();
        const auto rows = findAll<PropertyRow> (panel);

        expectEquals ((int) rows.size(), numRows);
        expect (! soundsDifferent (renderPhrase (tree), renderPhrase (tree)), "without an edit it sounds the same");

        for (auto* row : rows)
        {
            const auto seconds = switchOn (scene.preset, *row);
            const auto before = tree.createCopy();
            changeRow (*row);

            if (isSoundRow (getPath (*row)))
                expect (soundsDifferent (renderPhrase (before, seconds), renderPhrase (tree, seconds)), getPath (*row) + " is heard");

            expect (! tree.isEquivalentTo (before), getPath (*row) + " is stored");
            RUndoManager::undoLast();
            expect (tree.toXmlString() == before.toXmlString(), getPath (*row) + " is undone");
            restore (tree, plain);
        }
    }

    void runTest() override
    {
        EditorScene scene;
        setProperties (scene.preset, "synthEnabled=1 synthWaveform=1 synthMode=1 attack=0.005 release=0.02 limiterOnOff=0");
        scene.showPreset();

        beginTest ("the effect panel");
        tryRows (scene, scene.fxPanel, 45 + 27 + 29 + 15);

        beginTest ("the synth panel");
        tryRows (scene, scene.synthPanel, 24);

        beginTest ("the modules");

        for (const auto* type : { "OSC", "LFO", "ARP" })
            scene.synthEditor.addModuleToLayer (0, type);

        setProperties (scene.instrument.getLayer().getChildWithName (IDs::ARP), "arpEnabled=0");
        scene.synthEditor.loadExistingLayers();
        tryRows (scene, scene.synthEditor.layerBrowser, 20);
    }
};

static RowSoundTests rowSoundTests;
