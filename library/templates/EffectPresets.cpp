#include "library/templates/PresetList.h"
#include "library/templates/TemplatePresets.h"

namespace
{
    constexpr int lowPass = 1;

    struct Preset
    {
        const char* name;
        float drive, threshold, ratio, low, mid, high, chorus, delay, reverb;
    };

    constexpr Preset presets[]
    {
        { "Clean Console Starter",  4.0f, -18.0f, 2.2f,  1.5f, -0.5f, 2.0f,  0.0f,  0.0f,  3.0f },
        { "Punchy Drum Rack",      18.0f, -24.0f, 4.0f,  3.0f, -2.0f, 1.0f,  4.0f,  6.0f,  4.0f },
        { "Vocal Shine Space",      6.0f, -16.0f, 2.8f, -1.0f,  1.5f, 5.0f, 12.0f, 10.0f, 24.0f },
        { "Wide Echo Texture",     10.0f, -20.0f, 2.0f,  0.0f, -1.0f, 2.5f, 20.0f, 30.0f, 32.0f }
    };

    juce::ValueTree createPreset (const Preset& preset)
    {
        auto state = createPresetState (preset.name);

        setProperties (state, { { IDs::presetName, preset.name },
                                { IDs::driveOnOff, preset.drive > 0.0f },
                                { IDs::drive, preset.drive },
                                { IDs::filterType, lowPass }, // for the knob "TONE"
                                { IDs::filterCutoff, 20000.0 },
                                { IDs::compressorThreshold, preset.threshold },
                                { IDs::compressorRatio, preset.ratio },
                                { IDs::compressorAttack, 18.0f },
                                { IDs::compressorRelease, 160.0f },
                                { IDs::compressorMix, 72.0f },
                                { IDs::eqLowGain, preset.low },
                                { IDs::eqMidGain, preset.mid },
                                { IDs::eqHighGain, preset.high },
                                { IDs::chorusMix, preset.chorus },
                                { IDs::delayMix, preset.delay },
                                { IDs::delayTimeMSec, 360.0f },
                                { IDs::delayFeedbackPct, preset.delay > 0.0f ? 28.0f : 0.0f },
                                { IDs::reverbMix, preset.reverb },
                                { IDs::reverbSize, 64.0f },
                                { IDs::limiterOnOff, true },
                                { IDs::gain, -1.5f } });
        return state;
    }
}

void applyProfessionalFXPresetDefaults (juce::ValueTree& project)
{
    setProfessionalProjectPluginType (project, true);
    const auto instrument = project.getChildWithName (IDs::INSTRUMENT);

    if (! instrument.isValid())
        return;

    std::vector<juce::ValueTree> states;

    for (const auto& preset : presets)
        states.push_back (createPreset (preset));

    replacePresets (instrument, states);
}
