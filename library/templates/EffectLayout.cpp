#include "library/templates/TemplateBuilder.h"
#include "library/templates/TemplateLayouts.h"

namespace
{
    const TemplateBuilder::Label headings[]
    {
        { "VANTREL FORGE",                                      { 50, 36, 208, 36 }, 30.0f, "fff8fbff" },
        { "MODERN FX RACK / DYNAMICS / COLOR / MOTION / SPACE", { 50, 72, 312, 22 }, 13.0f, "aac6d7e4" }
    };

    const TemplateBuilder::Knob knobs[]
    {
        { "THRESH",  "Compressor Threshold",    72, 218 },
        { "RATIO",   "Compressor Ratio",       166, 218 },
        { "ATTACK",  "Compressor Attack",      260, 218 },
        { "RELEASE", "Compressor Release",     354, 218 },
        { "DRIVE",   "Drive",                  482, 218 },
        { "TONE",    "Filter Cutoff",          576, 218 },

        { "LOW",     "EQ Low Gain",             72, 442 },
        { "MID",     "EQ Mid Gain",            166, 442 },
        { "HIGH",    "EQ High Gain",           260, 442 },
        { "CHORUS",  "Chorus Mix",             354, 442 },
        { "PHASER",  "Phaser Mix",             448, 442 },
        { "TIME",    "Delay Time",             604, 442 },
        { "FDBK",    "Delay Feedback",         698, 442 },
        { "SPACE",   "Reverb Mix",             792, 442 }
    };
}

juce::ValueTree createProfessionalFXTemplate (const juce::String& name)
{
    TemplateBuilder layout (name, true);

    layout.addLabels (headings);
    layout.addBrowserCluster();
    layout.makeLabel ({ "A customer-ready FX layout with real preset and expansion browser\n"
                        "buttons, macro controls, meters, and chain labeling.", { 752, 236, 366, 42 }, 13.0f, "bbe9d8cf" });
    layout.addKnobs (knobs, { 78, 8, 22, 13.0f, "dcecf4f7" });
    layout.makeFader ("Gain", { 1026, 404, 42, 176 });
    layout.makeLabel ({ "OUTPUT", { 1000, 586, 94, 22 }, 13.0f, "ffe9d8cf" });
    layout.addVUMeter (0, { 744, 571, 168, 42 });
    layout.addMeter (1, "L Out", { 58, 571, 22, 42 });
    layout.addMeter (2, "R Out", { 88, 571, 22, 42 });
    layout.makeLabel ({ "INPUT -> DYNAMICS -> COLOR -> MOTION -> AMBIENCE", { 130, 573, 560, 38 }, 18.0f, "dcecf4f7" });
    return layout.finish();
}
