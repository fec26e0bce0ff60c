#include "library/templates/TemplateBuilder.h"
#include "library/templates/TemplateLayouts.h"

namespace
{
    constexpr TemplateBuilder::PanelColours teal { 0x1e0f2128, 0x6635f4cf, 0x7035f4cf }, blue { 0x2010182a, 0x665f82ff, 0x705f82ff };

    const TemplateBuilder::Panel panels[]
    {
        { "LAYERS / CONNECT", "PANEL_LAYERS",   {  42, 156, 208, 280 }, blue },
        { "OSC 1",            "PANEL_OSC_1",    { 266, 156, 208, 132 }, teal },
        { "OSC 2 / UNISON",   "PANEL_OSC_2",    { 492, 156, 208, 132 }, teal },
        { "FILTER",           "PANEL_FILTER",   { 718, 156, 208, 132 }, teal },
        { "BROWSERS",         "PANEL_BROWSERS", { 944, 156, 194, 280 }, blue },
        { "AMP ADSR",         "PANEL_ADSR",     { 266, 304, 434, 132 }, blue },
        { "MACRO FX",         "PANEL_FX",       { 718, 304, 208, 132 }, blue },
        { "LFO 1",            "PANEL_LFO_1",    {  42, 452, 208, 132 }, teal },
        { "LFO 2 / MOD",      "PANEL_LFO_2",    { 266, 452, 208, 132 }, teal },
        { "ARP / GATE",       "PANEL_ARP",      { 492, 452, 208, 132 }, teal },
        { "VOICE / MASTER",   "PANEL_MASTER",   { 718, 452, 208, 132 }, blue }
    };

    const TemplateBuilder::Label headings[]
    {
        { "VANTREL AURORA",                                               { 50, 36, 226, 36 }, 30.0f, "fff8fbff" },
        { "MODULAR MULTI-LAYER SYNTH / OSC / LFO / ADSR / ARP / CONNECT", { 50, 72, 364, 22 }, 13.0f, "aac6d7e4" }
    };

    const TemplateBuilder::Label layerLabels[]
    {
        { "SUB FOUNDATION",     {  58, 214, 176, 22 }, 12.0f, "ccdcecf4" },
        { "HARMONIC STACK",     {  58, 266, 176, 22 }, 12.0f, "ccdcecf4" },
        { "AIR / NOISE MOTION", {  58, 318, 176, 22 }, 12.0f, "ccdcecf4" },
        { "+ OSC",              {  58, 368,  84, 24 }, 11.0f, "ff35f4cf" },
        { "+ LFO",              { 150, 368,  84, 24 }, 11.0f, "ff7aa7ff" },
        { "+ ARP",              {  58, 400,  84, 24 }, 11.0f, "ff35f4cf" },
        { "+ FX",               { 150, 400,  84, 24 }, 11.0f, "ff7aa7ff" }
    };

    const TemplateBuilder::Knob knobs[]
    {
        { "WAVE",    "Synth Waveform",    280, 196 },
        { "WIDTH",   "Synth Pulse Width", 342, 196 },
        { "DETUNE",  "Synth Detune",      404, 196 },
        { "VOICES",  "Synth Unison",      506, 196 },
        { "SPREAD",  "Synth Spread",      568, 196 },
        { "PAN",     "Synth Pan",         630, 196 },
        { "TYPE",    "Filter Type",       732, 196 },
        { "CUTOFF",  "Filter Cutoff",     794, 196 },
        { "SLOPE",   "Filter Slope",      856, 196 },

        { "ATTACK",  "Attack",            311, 344 },
        { "DECAY",   "Decay",             407, 344 },
        { "SUSTAIN", "Sustain",           503, 344 },
        { "RELEASE", "Release",           599, 344 },
        { "DRIVE",   "Drive",             732, 344 },
        { "DELAY",   "Delay Mix",         794, 344 },
        { "SPACE",   "Reverb Mix",        856, 344 },

        { "SHAPE",   "LFO Type",           54, 492 },
        { "RATE",    "LFO Rate",          116, 492 },
        { "DEPTH",   "LFO Depth",         178, 492 },
        { "DEST",    "LFO Routing",       280, 492 },
        { "MORPH",   "Synth Phase",       342, 492 },
        { "AMT",     "Chorus Mix",        404, 492 },
        { "MODE",    "Arp Mode",          506, 492 },
        { "RATE",    "Arp Speed",         568, 492 },
        { "GATE",    "Arp Gate",          630, 492 },
        { "POLY",    "Number of Voices",  763, 492 },
        { "GLIDE",   "Glide Time",        825, 492 }
    };
}

juce::ValueTree createProfessionalSynthTemplate (const juce::String& name)
{
    TemplateBuilder layout (name, false);

    layout.addPanels (panels);
    layout.addLabels (headings);
    layout.makeTemplateToggleButton ("Synth Enabled", "SYNTH", "vantrel_synth_enable", { 42, 118, 96, 30 }, true);
    layout.makeTemplateToggleButton ("toggleHybridMode", "HYBRID", "vantrel_hybrid_enable", { 154, 118, 96, 30 }, false);
    layout.addBrowserCluster();
    layout.addLabels (layerLabels);
    layout.addKnobs (knobs, TemplateBuilder::getKnobLook (56));
    layout.makeLabel ({ "Preset and expansion browsing\nlives here. Use the top buttons\nto open either drawer.",
                        { 950, 204, 182, 54 }, 12.0f, "b9d8e6f0" });
    layout.makeFader ("Gain", { 1020, 458, 42, 146 });
    layout.makeLabel ({ "OUTPUT", { 992, 604, 98, 20 }, 12.0f, "dcecf4f7" });
    layout.addMidiMeter ({ 604, 37, 36, 36 });
    layout.addVUMeter (0, { 966, 626, 150, 26 });
    layout.addKeyboard ({ 54, 604, 860, 48 });
    return layout.finish();
}
