#include "library/templates/PresetList.h"
#include "library/templates/TemplateBuilder.h"
#include "library/templates/TemplateLayouts.h"
#include "model/visualeq/VisualEQIDs.h"

namespace
{
    using Knob = TemplateBuilder::Knob;
    using Label = TemplateBuilder::Label;

    constexpr const char* bandNames[] { "LOW", "LO MID", "MID", "HI MID", "AIR" };
    constexpr auto amberText = "ffffd7a3", dimText = "99dcecf4", dimmerText = "77dcecf4";

    juce::String getBandLink (int band, const char* field)    { return "veq:band:" + juce::String (band) + ":" + field; }

    void addCurveEditor (TemplateBuilder& layout, TemplateBuilder::Area area, int displayMode)
    {
        namespace EQ = Vantrel::VisualEQIDs;

        setProperties (layout.addVisualEQ (area),
                       { { IDs::linkID, "veq:on" }, { EQ::displayMode, displayMode }, { EQ::useOpenGL, false },
                         { EQ::showSpectrum, true }, { EQ::showPostEQ, true }, { EQ::enableGlow, true },
                         { EQ::backgroundColor, "ff070a0e" }, { EQ::gridColor, "334d7080" }, { EQ::curveColor, "ffffb24a" },
                         { EQ::glowColor, "99ffb24a" }, { EQ::spectrumColor, "6637d7ff" },
                         { EQ::nodeColor, "ff37d7ff" }, { EQ::nodeActiveColor, "fffff2cf" } });
    }
}

//==============================================================================
namespace Mastering
{
    constexpr TemplateBuilder::PanelColours cyan { 0xdd10151b, 0xaa252a31, 0x6b37d7ff }, amber { 0xc90d1117, 0xaa252a31, 0x6bffb24a };

    const TemplateBuilder::Panel panels[]
    {
        { "INTERACTIVE VISUAL EQ",     "PANEL_VISUAL_EQ",  {  40, 116, 760, 288 }, cyan },
        { "FIVE BAND CONTROL SURFACE", "PANEL_BANDS",      {  40, 426, 760, 210 }, amber },
        { "DYNAMIC BAND",              "PANEL_DYNAMIC_EQ", { 822, 116, 318, 270 }, amber },
        { "OUTPUT / LIMITER",          "PANEL_OUTPUT",     { 822, 408, 318, 228 }, cyan }
    };

    const Label headings[]
    {
        { "VANTREL PRECISION EQ",                                       { 36, 32, 284, 36 }, 29.0f, "fff8fbff" },
        { "VISUAL PARAMETRIC EQ / DYNAMIC EQ / LIMITER / EXPORT READY", { 36, 68, 352, 22 }, 13.0f, "aac6d7e4" }
    };

    const Knob dynamicKnobs[]
    {
        { "ON",     "veq:dynamic:enabled",    846, 206 },
        { "FREQ",   "veq:dynamic:frequency",  916, 206 },
        { "Q",      "veq:dynamic:q",          986, 206 },
        { "THRESH", "veq:dynamic:threshold", 1056, 206 },
        { "RATIO",  "veq:dynamic:ratio",      846, 292 },
        { "ATTACK", "veq:dynamic:attack",     916, 292 },
        { "REL",    "veq:dynamic:release",    986, 292 },
        { "RANGE",  "veq:dynamic:range",     1056, 292 }
    };

    const Knob outputKnobs[]
    {
        { "LIMIT", "Limiter On/Off",       840, 462 },
        { "COLOR", "Drive On/Off",         912, 462 },
        { "TRIM",  "veq:transient:output", 984, 462 }
    };

    static void addBandStrip (TemplateBuilder& layout, int band)
    {
        const auto x = 70 + 146 * band;

        layout.makeLabel ({ bandNames[band], { x, 456, 132, 20 }, 12.0f, amberText });
        layout.makeKnobSized (getBandLink (band, "frequency"), x, 492, 42);
        layout.makeKnobSized (getBandLink (band, "gain"), x + 46, 492, 42);
        layout.makeKnobSized (getBandLink (band, "q"), x + 92, 492, 42);
        layout.makeLabel ({ "FREQ", { x - 2, 536, 44, 18 }, 9.5f, dimText });
        layout.makeLabel ({ "GAIN", { x + 44, 536, 44, 18 }, 9.5f, dimText });
        layout.makeLabel ({ "Q", { x + 92, 536, 44, 18 }, 9.5f, dimText });
        layout.makeKnobSized (getBandLink (band, "enabled"), x + 44, 568, 42);
        layout.makeLabel ({ "BAND ON", { x + 40, 612, 52, 16 }, 9.5f, dimmerText });
    }
}

juce::ValueTree createProfessionalEQTemplate (const juce::String& name)
{
    using namespace Mastering;
    TemplateBuilder layout (name, true);

    layout.usePlainBackground ("ff080a0d");
    layout.addPanels (panels);
    layout.addLabels (headings);
    layout.addBrowserCluster();
    addCurveEditor (layout, { 64, 152, 712, 220 }, 0);
    layout.makeLabel ({ "DRAG POINTS TO SHAPE THE CURVE. DOUBLE CLICK THE PANEL TO ADD A BELL BAND.",
                        { 72, 379, 380, 18 },
                        10.5f,
                        "88dcecf4" });

    for (int band = 0; band < (int) std::size (bandNames); ++band)
        addBandStrip (layout, band);

    layout.makeLabel ({ "Set a focused dynamic band for de-essing,\nlow-mid control, or harshness taming.",
                        { 852, 156, 248, 36 }, 12.0f, "aaddd8cf" });
    layout.addKnobs (dynamicKnobs, TemplateBuilder::getKnobLook (48));
    layout.addKnobs (outputKnobs, TemplateBuilder::getKnobLook (54));
    layout.addPicture ("vantrel_eq_fader_track", { 1070, 444, 42, 166 });
    layout.makeFader ("Gain", { 1070, 444, 42, 166 });
    layout.makeLabel ({ "OUTPUT", { 1056, 612, 70, 18 }, 11.0f, "ffe9d8cf" });
    layout.addMeter (0, "L Out", { 1058, 450, 12, 154 }).setProperty (IDs::opacity, 0.45, nullptr);
    layout.addMeter (1, "R Out", { 1112, 450, 12, 154 }).setProperty (IDs::opacity, 0.45, nullptr);
    layout.addVUMeter (2, { 857, 566, 164, 34 }).setProperty (IDs::opacity, 0.65, nullptr);
    return layout.finish();
}

//==============================================================================
namespace Lab
{
    constexpr auto plainText = "dcecf4f7", pinkText = "ffd7b7c7", cyanText = "aaddf6ff";

    const Label headings[]
    {
        { "VANTREL ADVANCED EQ LAB",                                              { 36, 30, 328, 36 }, 28.0f, "fff8fbff" },
        { "FLAT EXPORT DEMO / CURVE EDITOR / DYNAMIC EQ / GRAPHIC EQ / ANALYZER", { 36, 66, 398, 22 }, 12.5f, "aac6d7e4" }
    };

    const std::pair<const char*, TemplateBuilder::Area> panelPictures[]
    {
        { "vantrel_adv_eq_flat_curve",   {  40, 112, 720, 236 } },
        { "vantrel_adv_eq_flat_global",  { 780, 112, 360, 236 } },
        { "vantrel_adv_eq_flat_bands",   {  40, 366, 720, 164 } },
        { "vantrel_adv_eq_flat_dynamic", { 780, 366, 360, 164 } },
        { "vantrel_adv_eq_flat_graphic", {  40, 548, 720, 116 } },
        { "vantrel_adv_eq_flat_output",  { 780, 548, 360, 116 } }
    };

    const Label curveHints[]
    {
        { "DRAG NODES OR MOVE LINKED BAND KNOBS", {  68, 316, 310, 18 }, 9.5f, "88dcecf4" },
        { "PRE / POST",                           { 606, 316, 128, 18 }, 9.5f, "88dcecf4" }
    };

    struct SizedKnob
    {
        Knob knob;
        int size;
        const char* captionColour;
    };

    const SizedKnob globalKnobs[]
    {
        { { "EQ ON", "veq:on",               812, 154 }, 48, amberText },
        { { "GRAPH", "veq:display",          872, 154 }, 48, amberText },
        { { "SPECT", "veq:spectrum",         932, 154 }, 48, amberText },
        { { "LIMIT", "Limiter On/Off",       992, 154 }, 48, amberText },
        { { "DYN",   "veq:dynamic:enabled", 1052, 154 }, 48, amberText },
        { { "COLOR", "Drive On/Off",         842, 252 }, 54, plainText },
        { { "MIX",   "Compressor Mix",       922, 252 }, 54, plainText },
        { { "TRIM",  "Gain",                1002, 252 }, 54, plainText }
    };

    const SizedKnob dynamicKnobs[]
    {
        { { "FREQ",   "veq:dynamic:frequency",  812, 408 }, 40, pinkText },
        { { "Q",      "veq:dynamic:q",          864, 408 }, 40, pinkText },
        { { "THRESH", "veq:dynamic:threshold",  916, 408 }, 40, pinkText },
        { { "RATIO",  "veq:dynamic:ratio",      968, 408 }, 40, pinkText },
        { { "RANGE",  "veq:dynamic:range",     1020, 408 }, 40, pinkText },
        { { "BANDS",  "veq:mb:bands",          1072, 408 }, 40, cyanText },
        { { "X1",     "veq:mb:xover:0",         838, 474 }, 36, cyanText },
        { { "X2",     "veq:mb:xover:1",         886, 474 }, 36, cyanText },
        { { "X3",     "veq:mb:xover:2",         934, 474 }, 36, cyanText },
        { { "ATT",    "veq:dynamic:attack",     982, 474 }, 36, pinkText },
        { { "REL",    "veq:dynamic:release",   1030, 474 }, 36, pinkText }
    };

    const SizedKnob compressorKnobs[]
    {
        { { "THRESH", "Compressor Threshold", 1000, 590 }, 40, plainText },
        { { "RATIO",  "Compressor Ratio",     1050, 590 }, 40, plainText }
    };

    constexpr const char* graphicBandNames[] { "31", "63", "125", "250", "500", "1K", "2K", "4K", "8K", "16K" };

    static void addKnobs (TemplateBuilder& layout, std::span<const SizedKnob> knobs)
    {
        for (const auto& [knob, size, captionColour] : knobs)
            layout.addKnobs ({ &knob, 1 }, { size, 7, 18, 9.5f, captionColour });
    }

    static void addBandStrip (TemplateBuilder& layout, int band)
    {
        const auto x = 64 + 136 * band;

        const SizedKnob knobs[]
        {
            { { "FREQ", getBandLink (band, "frequency"), x,       420 }, 30, dimText },
            { { "GAIN", getBandLink (band, "gain"),      x + 32,  420 }, 30, dimText },
            { { "Q",    getBandLink (band, "q"),         x + 64,  420 }, 30, dimText },
            { { "TYPE", getBandLink (band, "type"),      x + 96,  420 }, 30, dimText },
            { { "ON",   getBandLink (band, "enabled"),   x + 48,  474 }, 30, dimmerText }
        };

        layout.makeLabel ({ bandNames[band], { x, 402, 126, 16 }, 10.0f, amberText });
        addKnobs (layout, knobs);
    }

    static void addGraphicBand (TemplateBuilder& layout, int band)
    {
        const auto x = 97 + 64 * band;

        layout.makeFader ("veq:graphic:" + juce::String (band), { x, 584, 30, 56 });
        layout.makeLabel ({ graphicBandNames[band], { x - 8, 642, 46, 14 }, 8.5f, cyanText });
    }
}

juce::ValueTree createProfessionalAdvancedEQTemplate (const juce::String& name)
{
    using namespace Lab;
    TemplateBuilder layout (name, true);

    layout.usePlainBackground ("ff07090c");
    layout.addLabels (headings);
    layout.addBrowserCluster();

    for (const auto& [picture, area] : panelPictures)
        layout.addPicture (picture, area);

    addCurveEditor (layout, { 66, 154, 668, 154 }, 2);
    layout.addLabels (curveHints);
    addKnobs (layout, globalKnobs);

    for (int band = 0; band < (int) std::size (bandNames); ++band)
        addBandStrip (layout, band);

    addKnobs (layout, dynamicKnobs);

    for (int band = 0; band < (int) std::size (graphicBandNames); ++band)
        addGraphicBand (layout, band);

    layout.addVUMeter (0, { 800, 598, 178, 36 }).setProperty (IDs::opacity, 0.75, nullptr);
    addKnobs (layout, compressorKnobs);
    layout.makeFader ("Gain", { 1102, 582, 26, 62 });
    layout.makeLabel ({ "OUT", { 1095, 644, 40, 14 }, 8.5f, "ffe9d8cf" });
    return layout.finish();
}
