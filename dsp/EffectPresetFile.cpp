#include "dsp/EffectsProcessor.h"
#include "model/IDs.h"
#include "services/RUndoManager.h"
#include "services/TreeFiles.h"

/** What an effect preset carries. */
static const auto& getEffectIDs()
{
    static const std::array ids
    {
        IDs::driveOnOff, IDs::drive, IDs::filterType, IDs::filterCutoff, IDs::filterSlope,
        IDs::chorusMix, IDs::chorusRate, IDs::chorusDepth,
        IDs::phaserMix, IDs::phaserRate, IDs::phaserDepth, IDs::phaserFeedback, IDs::phaserCenterFreq,
        IDs::delayMix, IDs::delayTimeMSec, IDs::delayFeedbackPct, IDs::delaySync, IDs::delayDivision,
        IDs::reverbMix, IDs::reverbSize, IDs::reverbDamping, IDs::convReverbIR, IDs::convReverbMix,
        IDs::eqLowFc, IDs::eqLowGain, IDs::eqLowQ, IDs::eqMidFc, IDs::eqMidGain, IDs::eqMidQ, IDs::eqHighFc, IDs::eqHighGain, IDs::eqHighQ,
        IDs::distInputGain, IDs::distOutputGain, IDs::distFilterFrequency, IDs::distFilterGain,
        IDs::compressorThreshold, IDs::compressorRatio, IDs::compressorKnee, IDs::compressorAttack,
        IDs::compressorRelease, IDs::compressorMakeup, IDs::compressorMix,
        IDs::visualEQEnabled, IDs::limiterOnOff, IDs::gain
    };

    return ids;
}

void EffectsProcessor::loadFXPreset (const juce::File& file)
{
    if (! followedState.isValid())
        return;

    const auto effects = loadValueTree (file);

    if (! effects.hasType (IDs::FX_PRESET))
        return;

    RUndoManager::newTransaction ("Load FX Preset");

    for (const auto& id : getEffectIDs())
        if (effects.hasProperty (id))
            followedState.setProperty (id, effects[id], RUndoManager::get());
}

void EffectsProcessor::saveFXPreset (const juce::File& file)
{
    if (! followedState.isValid())
        return;

    juce::ValueTree effects (IDs::FX_PRESET);

    for (const auto& id : getEffectIDs())
        if (followedState.hasProperty (id))
            effects.setProperty (id, followedState[id], nullptr);

    saveValueTree (effects, file);
}
