#include "editors/effects/EffectRows.h"

#include "controls/rows/CatalogueRows.h"
#include "editors/panel/FrequencyRows.h"
#include "model/IDs.h"
#include "model/instrument/Catalogue.h"

namespace
{
    struct Row
    {
        const char* label;
        const char* labelInList; // null: not in the list
        juce::Identifier property;
        const char* suffix = "";
        const char* suffixInList = nullptr; // where it differs
    };

    struct Effect
    {
        const char* title;
        std::vector<juce::Identifier> switches;
        std::vector<Row> rows;
    };

    std::vector<Effect> getEffects()
    {
        using namespace IDs;

        return {
            { "DRIVE", { driveOnOff },
              { { "Enabled",          "Drive On/Off",                driveOnOff,          "", "On" },
                { "Drive",            "Drive",                       drive,               "dB" } } },
            { "FILTER", { filterType },
              { { "Filter Type",      "Filter Type",                 filterType },
                { "Filter Slope",     "Filter Slope",                filterSlope },
                { "Filter Cutoff",    "Filter Cutoff",               filterCutoff,        "Hz" } } },
            { "CHORUS", { chorusMix },
              { { "Mix",              "Chorus Mix",                  chorusMix,           "%" },
                { "Rate",             "Chorus Rate",                 chorusRate,          "Hz" },
                { "Depth",            "Chorus Depth",                chorusDepth,         "%" } } },
            { "PHASER", { phaserMix },
              { { "Mix",              "Phaser Mix",                  phaserMix,           "%" },
                { "Rate",             "Phaser Rate",                 phaserRate,          "Hz" },
                { "Depth",            "Phaser Depth",                phaserDepth,         "%" },
                { "Feedback",         "Phaser Feedback",             phaserFeedback,      "%" },
                { "Center Hz",        "Phaser Center Hz",            phaserCenterFreq,    "Hz" } } },
            { "DELAY", { delayMix },
              { { "Mix",              "Delay Mix",                   delayMix,            "%" },
                { "Time",             "Delay Time",                  delayTimeMSec,       "mSecs" },
                { "Feedback",         "Delay Feedback",              delayFeedbackPct,    "%" },
                { "Sync",             nullptr,                       delaySync },
                { "Division",         nullptr,                       delayDivision } } },
            { "REVERB", { reverbMix },
              { { "Mix",              "Reverb Mix",                  reverbMix,           "%" },
                { "Size",             "Reverb Size",                 reverbSize,          "%" },
                { "Damping",          "Reverb Damping",              reverbDamping,       "%" } } },
            { "CONVOLUTION REVERB", { convReverbMix },
              { { "Impulse Response", "Convolution Reverb Impulse Response", convReverbIR },
                { "Mix",              "Convolution Reverb Mix",      convReverbMix,       "%" } } },
            { "EQUALIZER", { eqLowGain, eqMidGain, eqHighGain },
              { { "Low Fc",           "EQ Low Fc",                   eqLowFc,             "Hz" },
                { "Low Gain",         "EQ Low Gain",                 eqLowGain,           "dB" },
                { "Low Q",            "EQ Low Q",                    eqLowQ },
                { "Mid Fc",           "EQ Mid Fc",                   eqMidFc,             "Hz" },
                { "Mid Gain",         "EQ Mid Gain",                 eqMidGain,           "dB" },
                { "Mid Q",            "EQ Mid Q",                    eqMidQ },
                { "High Fc",          "EQ High Fc",                  eqHighFc,            "Hz" },
                { "High Gain",        "EQ High Gain",                eqHighGain,          "dB" },
                { "High Q",           "EQ High Q",                   eqHighQ } } },
            { "DISTORTION", { distInputGain, distOutputGain, distFilterGain },
              { { "Input Gain",       "Distortion Input Gain",       distInputGain,       "dB" },
                { "Output Gain",      "Distortion Output Gain",      distOutputGain,      "dB" },
                { "Filter Frequency", "Distortion Filter Frequency", distFilterFrequency, "Hz" },
                { "Filter Gain",      "Distortion Filter Gain",      distFilterGain,      "dB" } } },
            { "LIMITER", { limiterOnOff },
              { { "Enabled",          "Limiter On/Off",              limiterOnOff,        "", "On" } } },
            { "COMPRESSOR", { compressorMix },
              { { "Threshold",        "Compressor Threshold",        compressorThreshold, "dB" },
                { "Ratio",            "Compressor Ratio",            compressorRatio },
                { "Knee",             "Compressor Knee",             compressorKnee,      "dB", "" },
                { "Attack",           "Compressor Attack",           compressorAttack,    "ms", "mSecs" },
                { "Release",          "Compressor Release",          compressorRelease,   "ms", "mSecs" },
                { "Makeup",           "Compressor Makeup",           compressorMakeup,    "dB" },
                { "Mix",              "Compressor Mix",              compressorMix,       "%" } } },
            { "OUTPUT GAIN", {},
              { { "Output Gain",      "Gain",                        gain,                "dB", " dB" } } }
        };
    }

    bool spansAllFrequencies (const Row& row)
    {
        return row.property == IDs::filterCutoff || row.property == IDs::phaserCenterFreq;
    }
}

bool EffectSection::isInUse (const juce::ValueTree& preset) const
{
    const auto isSet = [&] (const auto& id) { return (bool) preset[id] || ! juce::exactlyEqual ((double) preset[id], 0.0); };
    return switches.empty() || std::any_of (switches.begin(), switches.end(), isSet);
}

const std::vector<EffectSection>& getEffectSections()
{
    static const auto sections = []
    {
        std::vector<EffectSection> all;

        for (const auto& effect : getEffects())
        {
            all.push_back ({ effect.title, {}, effect.switches });

            for (const auto& row : effect.rows)
                all.back().rows.push_back ({ row.label, row.property,
                                             spansAllFrequencies (row) ? Rows::frequency (0.0, 1.0)
                                                                       : Rows::parameter (row.suffix) });
        }

        return all;
    }();

    return sections;
}

const RowTable& getEffectRowsAsList()
{
    static const auto list = []
    {
        // In the catalogue's order, which has the gain before limiter and compressor
        auto effects = getEffects();
        const auto getIndex = [] (const Effect& effect) { return findParameterIndex (effect.rows.front().property); };
        std::sort (effects.begin(), effects.end(), [&] (const auto& a, const auto& b) { return getIndex (a) < getIndex (b); });

        RowTable all;

        for (const auto& effect : effects)
            for (const auto& row : effect.rows)
                if (const auto* suffix = row.suffixInList != nullptr ? row.suffixInList : row.suffix; row.labelInList != nullptr)
                    all.push_back ({ row.labelInList, row.property,
                                     spansAllFrequencies (row) ? Rows::frequency (0.1, 0.25) : Rows::parameter (suffix) });

        return all;
    }();

    return list;
}
