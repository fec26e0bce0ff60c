#include "model/IDs.h"
#include "model/visualeq/VisualEQIDs.h"
#include "model/visualeq/VisualEQLinking.h"

using namespace Vantrel;

struct VisualEQStateTests final : public juce::UnitTest
{
    VisualEQStateTests() : UnitTest ("Visual EQ state", "model") {}

    struct ChangeCounter final : public juce::ValueTree::Listener
    {
        void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override    { ++changes; }
        void valueTreeChildAdded (juce::ValueTree&, juce::ValueTree&) override                { ++changes; }
        int changes = 0;
    };

    void runTest() override
    {
        beginTest ("a bare preset gets a whole state, once");

        juce::ValueTree preset (IDs::PRESET);
        const auto state = VisualEQLinking::ensureState (preset);
        juce::StringArray sections;

        for (const auto& section : state)
            sections.add (section.getType().toString());

        expectEquals (sections.joinIntoString (" "), juce::String ("ParametricEQ GraphicEQ DynamicEQ MultibandDynamics TransientShaper"));
        expectEquals (state.getChildWithName (VisualEQIDs::graphicEQ)[VisualEQIDs::gains].toString().length(), 49);
        expect (preset[IDs::visualEQEnabled]);

        ChangeCounter counter;
        preset.addListener (&counter);
        VisualEQLinking::ensureState (preset);
        expectEquals (counter.changes, 0);
        preset.removeListener (&counter);

        beginTest ("an incomplete state is completed and keeps its values");

        auto old = juce::ValueTree::fromXml (R"(<PRESET><visualEQState><ParametricEQ><Band/><Band gain="6"/><stranger/></ParametricEQ>
            <GraphicEQ gains="1,2,3"/><MultibandDynamics><crossover/><Crossover crossoverFreq="500"/></MultibandDynamics></visualEQState></PRESET>)");
        const auto completed = VisualEQLinking::ensureState (old);
        const auto parametric = completed.getChildWithName (VisualEQIDs::parametricEQ);
        expectEquals ((int) parametric.getChild (1)[VisualEQIDs::gain], 6);
        expectEquals ((int) parametric.getChild (1)[VisualEQIDs::frequency], 250);
        expect (parametric.getChild (2).hasType (VisualEQIDs::band), "a band goes in front of a stranger");
        expectEquals (completed.getChildWithName (VisualEQIDs::graphicEQ)[VisualEQIDs::gains].toString(), juce::String ("1,2,3"));

        const auto multiband = completed.getChildWithName (VisualEQIDs::multibandDynamics);
        expectEquals (multiband.getNumChildren(), 7);
        expectEquals ((int) multiband.getChild (1)[VisualEQIDs::crossoverFreq], 500);
        expectEquals ((int) multiband.getChild (2)[VisualEQIDs::crossoverFreq], 8000);

        testNames();
        testValues();
    }

    void testNames()
    {
        beginTest ("underscore ids mean colon ids");

        struct Case { const char* id; const char* normal; };

        for (const auto& c : { Case { "VEQ_Band_2_GAIN", "veq:band:2:gain" }, Case { "veq_glow_Intensity", "veq:glowintensity" },
                               Case { "veq_mb_xover_1", "veq:mb:xover:1" }, Case { "veq_dynamic_1_threshold", "veq:dynamic:1" },
                               Case { "veq_band_2", "" }, Case { "Veq:Band:1:Q", "Veq:Band:1:Q" }, Case { "eq:band:1:q", "" }, Case { "veq_", "" } })
            expectEquals (VisualEQLinking::normaliseLinkID (c.id), juce::String (c.normal), c.id);
    }

    void testValues()
    {
        beginTest ("a control reads what it wrote, in the setting's own scale");

        juce::ValueTree preset (IDs::PRESET);
        const auto state = VisualEQLinking::ensureState (preset);
        const auto nan = std::numeric_limits<float>::quiet_NaN();

        struct Case { const char* id; float control; const char* section; int child; const char* property; double stored; };

        for (const auto& c : { Case { "veq:band:1:freq", 0.5f, "ParametricEQ", 1, "frequency", 632.456 },
                               Case { "veq:band:1:freq", 1.7f, "ParametricEQ", 1, "frequency", 20000.0 },
                               Case { "veq:band:1:freq", nan, "ParametricEQ", 1, "frequency", 20.0 },
                               Case { " VEQ_band_1_type", 0.5f, "", 0, "", 0.0 }, // a blank in front is no Visual EQ id
                               Case { "veq:band:1:type", 0.5f, "ParametricEQ", 1, "bandType", 4.0 },
                               Case { "veq: band :1::ON", 0.5f, "ParametricEQ", 1, "bandEnabled", 0.0 },
                               Case { "veq:band:7:gain", 0.75f, "ParametricEQ", 7, "gain", 12.0 },
                               Case { "veq:graphic:12", 0.75f, "GraphicEQ", -1, "gain12", 6.0 },
                               Case { "veq:dynamic:range", 1.0f, "DynamicEQ", 0, "maxGain", 24.0 },
                               Case { "veq:dynamic:1:threshold", 0.5f, "DynamicEQ", 1, "threshold", -40.0 },
                               Case { "veq:mb:bands", 1.0f, "MultibandDynamics", -1, "numBands", 4.0 },
                               Case { "veq:multiband:x2", 1.0f, "MultibandDynamics", 1, "crossoverFreq", 18000.0 },
                               Case { "veq:mb:xover:5", 0.0f, "MultibandDynamics", 2, "crossoverFreq", 40.0 },
                               Case { "veq:mb:band:9:knee", 0.5f, "MultibandDynamics", 6, "knee", 12.0 },
                               Case { "veq:transient:attack", 0.25f, "TransientShaper", -1, "attackAmount", -50.0 } })
        {
            if (*c.section == 0)
            {
                expect (! VisualEQLinking::setControlValue (preset, c.id, c.control), c.id);
                continue;
            }

            expect (VisualEQLinking::setControlValue (preset, c.id, c.control), c.id);
            auto node = state.getChildWithName (c.section);
            node = c.child < 0 ? node : node.getChild (c.child);
            expectWithinAbsoluteError ((double) node[c.property], c.stored, 0.001, c.id);

            if (c.control >= 0.0f && c.control <= 1.0f && c.stored != 4.0 && c.stored != 0.0)
                expectWithinAbsoluteError (VisualEQLinking::getControlValue (preset, c.id), c.control, 0.0001f, c.id);
        }

        const auto gains = state.getChildWithName (VisualEQIDs::graphicEQ)[VisualEQIDs::gains].toString();
        expectEquals (gains.length(), 49, "the list ends before the first gain that is missing");

        beginTest ("an id that names nothing is refused, and a huge index makes no nodes");

        for (const auto* id : { "volume", "veq:band:1", "veq:band:1:colour", "veq:transient:bogus", "veq:graphic:31", "veq:graphic:-1",
                                "veq:band:64:gain", "veq:band:2000000000:gain", "veq:band:99999999999999999999:gain", "veq:dynamic:2000000000:q" })
        {
            expect (! VisualEQLinking::setControlValue (preset, id, 0.3f), id);
            expectEquals (VisualEQLinking::getControlValue (preset, id), 0.0f, id);
        }

        expectEquals (state.getChildWithName (VisualEQIDs::parametricEQ).getNumChildren(), 8);
        expectEquals (state.getChildWithName (VisualEQIDs::dynamicEQ).getNumChildren(), 2);

        beginTest ("any setting switches the Visual EQ on, its own switch off again");

        expect (VisualEQLinking::setControlValue (preset, "veq:on", 0.0f));
        expectEquals (VisualEQLinking::getControlValue (preset, "veq_on"), 0.0f);
        expect (! preset[IDs::visualEQEnabled] && ! state[VisualEQIDs::enabled]);
        VisualEQLinking::setControlValue (preset, "veq:glow", 0.0f);
        expectEquals (VisualEQLinking::getControlValue (preset, "veq:on"), 1.0f);
    }
};

static VisualEQStateTests visualEQStateTests;
