#include "editors/effects/palette/PaletteContents.h"

#include "services/JsonText.h"

const std::vector<FXComponentCategory>& getFXComponentCategories()
{
    static const std::vector<FXComponentCategory> categories
    {
        { "Reverb", juce::Colour (100, 180, 220),
          { { "Reverb Mix",     "Reverb", "reverbMix",     "knob", "Controls reverb wet/dry" },
            { "Reverb Size",    "Reverb", "reverbSize",    "knob", "Room size control" },
            { "Reverb Damping", "Reverb", "reverbDamping", "knob", "High frequency damping" } } },

        { "Delay", juce::Colour (180, 140, 200),
          { { "Delay Mix",      "Delay", "delayMix",         "knob",     "Delay wet/dry mix" },
            { "Delay Time",     "Delay", "delayTimeMSec",    "knob",     "Delay time in ms" },
            { "Delay Feedback", "Delay", "delayFeedbackPct", "knob",     "Feedback amount" },
            { "Delay Sync",     "Delay", "delaySync",        "button",   "Tempo sync on/off" },
            { "Delay Division", "Delay", "delayDivision",    "dropdown", "Tempo sync note division" } } },

        { "Modulation", juce::Colour (140, 200, 160),
          { { "Chorus Mix",   "Chorus", "chorusMix",   "knob", "Chorus wet/dry" },
            { "Chorus Rate",  "Chorus", "chorusRate",  "knob", "LFO rate" },
            { "Chorus Depth", "Chorus", "chorusDepth", "knob", "Modulation depth" },
            { "Phaser Mix",   "Phaser", "phaserMix",   "knob", "Phaser wet/dry" },
            { "Phaser Rate",  "Phaser", "phaserRate",  "knob", "Sweep rate" } } },

        { "Filter & EQ", juce::Colour (220, 180, 100),
          { { "Filter Cutoff",    "Filter",    "filterCutoff",    "knob",     "Filter frequency" },
            { "Filter Type",      "Filter",    "filterType",      "button",   "Filter mode selector" },
            { "EQ Low",           "Equalizer", "eqLowGain",       "knob",     "Low band gain" },
            { "EQ Mid",           "Equalizer", "eqMidGain",       "knob",     "Mid band gain" },
            { "EQ High",          "Equalizer", "eqHighGain",      "knob",     "High band gain" },
            { "Visual EQ",        "Visual EQ", "visualEQEnabled", "visualeq", "Interactive Visual EQ canvas" },
            { "Visual EQ Enable", "Visual EQ", "visualEQEnabled", "button",   "Enable visual EQ & shaping" } } },

        { "Distortion", juce::Colour (255, 140, 80),
          { { "Drive Amount", "Distortion", "drive",      "knob",   "Drive/saturation" },
            { "Drive Enable", "Distortion", "driveOnOff", "button", "Enable/disable" } } },

        { "Lo-Fi", juce::Colour (180, 100, 180),
          { { "Bit Depth",       "Bit Crusher", "bitcrusherBits",       "knob", "Bit reduction" },
            { "Downsample",      "Bit Crusher", "bitcrusherDownsample", "knob", "Sample rate reduction" },
            { "Bit Crusher Mix", "Bit Crusher", "bitcrusherMix",        "knob", "Wet/dry mix" } } },

        { "Tremolo", juce::Colour (120, 180, 140),
          { { "Flanger Mix",      "Flanger",  "flangerMix",      "knob",     "Flanger wet/dry mix" },
            { "Tremolo Rate",     "Tremolo",  "tremoloRate",     "knob",     "LFO speed" },
            { "Tremolo Depth",    "Tremolo",  "tremoloDepth",    "knob",     "Modulation amount" },
            { "Tremolo Mix",      "Tremolo",  "tremoloMix",      "knob",     "Tremolo wet/dry mix" },
            { "Tremolo Shape",    "Tremolo",  "tremoloWaveform", "dropdown", "Waveform type" },
            { "Flanger Rate",     "Flanger",  "flangerRate",     "knob",     "Flanger modulation rate" },
            { "Flanger Depth",    "Flanger",  "flangerDepth",    "knob",     "Flanger depth" },
            { "Flanger Feedback", "Flanger",  "flangerFeedback", "knob",     "Flanger feedback" },
            { "Auto-Pan Mix",     "Auto-Pan", "autoPanMix",      "knob",     "Pan wet/dry mix" },
            { "Auto-Pan Rate",    "Auto-Pan", "autoPanRate",     "knob",     "Pan modulation speed" },
            { "Auto-Pan Depth",   "Auto-Pan", "autoPanDepth",    "knob",     "Pan modulation depth" } } },

        { "Master", juce::Colour (200, 200, 200),
          { { "Master Gain", "Master", "gain",         "fader",  "Output level" },
            { "Limiter",     "Master", "limiterOnOff", "button", "Limiter on/off" } } }
    };

    return categories;
}

const std::vector<FXTemplateItem>& getFXTemplateItems()
{
    static const std::vector<FXTemplateItem> templates
    {
        { "Channel Strip",  "EQ + Compressor + Output" },
        { "Multi-FX",       "Reverb + Delay + Chorus" },
        { "Simple Reverb",  "Room/Hall reverb" },
        { "Simple Delay",   "Echo/delay effect" },
        { "Chorus Flanger", "Modulation effect" },
        { "Compressor",     "Dynamics processor" },
        { "3-Band EQ",      "Equalizer" },
        { "Distortion",     "Saturation/overdrive" },
        { "Phaser",         "Phase modulation" },
        { "Tremolo",        "Amplitude mod" },
        { "Bit Crusher",    "Lo-fi effect" },
        { "Gate",           "Noise gate" }
    };

    return templates;
}

const std::vector<FXModuleItem>& getFXModuleItems()
{
    static const std::vector<FXModuleItem> modules
    {
        { "Reverb Control Strip", "Reverb", "Complete reverb controls in vertical layout",
          { "reverbMix", "reverbSize", "reverbDamping" }, false },
        { "Delay Control Strip", "Delay", "Full delay controls with time sync",
          { "delayMix", "delayTimeMSec", "delayFeedbackPct", "delaySync", "delayDivision" }, false },
        { "Chorus Module", "Modulation", "Chorus with rate, depth and mix",
          { "chorusMix", "chorusRate", "chorusDepth" }, false },
        { "Compressor Panel", "Dynamics", "Full compressor with all controls",
          { "compressorThreshold", "compressorRatio", "compressorAttack", "compressorRelease", "compressorMakeup" }, true },
        { "3-Band EQ Panel", "EQ", "Low/Mid/High EQ in tabbed container",
          { "eqLowGain", "eqMidGain", "eqHighGain" }, true },
        { "Drive Section", "Distortion", "Drive and saturation controls",
          { "drive", "driveOnOff" }, false },
        { "Filter Module", "Filter", "Filter with cutoff and type selector",
          { "filterCutoff", "filterType" }, false },
        { "Master Section", "Master", "Output gain with limiter",
          { "gain", "limiterOnOff" }, true },
        { "Modulation FX Rack", "Modulation", "Chorus + Phaser in tabbed panel",
          { "chorusMix", "chorusRate", "chorusDepth", "phaserMix", "phaserRate" }, true },
        { "Time FX Rack", "Time Effects", "Delay + Reverb in tabbed panel",
          { "delayMix", "delayTimeMSec", "delayFeedbackPct", "delaySync", "delayDivision",
            "reverbMix", "reverbSize", "reverbDamping" }, true },
        { "Full FX Chain", "Complete", "All effects in organized tabbed layout",
          { "compressorThreshold", "compressorRatio", "drive", "filterCutoff", "chorusMix",
            "phaserMix", "delayMix", "reverbMix", "gain" }, true },
        { "Bit Crusher Module", "Lo-Fi", "Bit reduction and downsampling",
          { "bitcrusherBits", "bitcrusherDownsample", "bitcrusherMix" }, false },
        { "Tremolo Module", "Modulation", "Amplitude modulation with mix, rate, depth and waveform",
          { "tremoloMix", "tremoloRate", "tremoloDepth", "tremoloWaveform" }, false },
        { "Flanger Module", "Modulation", "Flanger with mix, rate, depth and feedback",
          { "flangerMix", "flangerRate", "flangerDepth", "flangerFeedback" }, false },
        { "Auto-Pan Module", "Modulation", "Auto-pan with mix, rate and depth",
          { "autoPanMix", "autoPanRate", "autoPanDepth" }, false }
    };

    return modules;
}

//==============================================================================
juce::var FXComponentItem::createDragDescription() const
{
    return createObject ({ { "source", "FXComponentBrowser" },
                           { "componentType", componentType },
                           { "linkedParameter", linkedParameter },
                           { "name", name },
                           { "category", category } });
}

juce::var FXModuleItem::createDragDescription() const
{
    return createObject ({ { "source", "FXModuleBrowser" },
                           { "moduleId", name },
                           { "category", category },
                           { "hasContainer", hasContainer },
                           { "components", components } });
}
