#include "model/instrument/PresetValues.h"

#include "model/FiniteValue.h"
#include "model/IDs.h"

PresetValues::PresetValues()                                     { followAll ({}); }
PresetValues::PresetValues (const juce::ValueTree& preset)       { followAll (preset); }

void PresetValues::follow (const juce::ValueTree& preset, const juce::Identifier& property)
{
    if (const auto index = findParameterIndex (property); index >= 0)
    {
        set (index, getFiniteValue (preset, property, (float) lParamDefaults[(size_t) index]));
    }
    else if (property == IDs::arpEnabled)
    {
        arpEnabled = (bool) preset[property];
    }
    else if (property == IDs::toggleHybridMode)
    {
        hybridMode = (bool) preset[property];
    }
}

void PresetValues::followAll (const juce::ValueTree& preset)
{
    for (int i = 0; i < numInstParams; ++i)
        follow (preset, instIDs[(size_t) i]);

    follow (preset, IDs::arpEnabled);
    follow (preset, IDs::toggleHybridMode);
}

//==============================================================================
cal::ADSRParameters PresetValues::getADSRParams() const noexcept
{
    return { get (Index::attack), get (Index::decay), get (Index::sustain), get (Index::release) };
}

FilterParameters PresetValues::getFilterParameters() const noexcept
{
    return { getInt (Index::filterType), get (Index::filterCutoff), getInt (Index::filterSlope) };
}

ChorusParameters PresetValues::getChorusParameters() const noexcept
{
    return { get (Index::chorusMix), get (Index::chorusRate), get (Index::chorusDepth) };
}

PhaserParameters PresetValues::getPhaserParameters() const noexcept
{
    return { get (Index::phaserMix), get (Index::phaserRate), get (Index::phaserDepth),
             get (Index::phaserFeedback), get (Index::phaserCenterFreq) };
}

DelayParameters PresetValues::getDelayParameters() const noexcept
{
    return { get (Index::delayMix), get (Index::delayTimeMSec), get (Index::delayFeedbackPct),
             isOn (Index::delaySync), getInt (Index::delayDivision) };
}

ReverbParameters PresetValues::getReverbParameters() const noexcept
{
    return { get (Index::reverbMix), get (Index::reverbSize), get (Index::reverbDamping) };
}

ConvolutionReverbParameters PresetValues::getConvReverbParameters() const noexcept
{
    return { getInt (Index::convReverbIR), get (Index::convReverbMix) };
}

EqualizerParameters PresetValues::getEqualizerParameters() const noexcept
{
    return { get (Index::eqLowFc),  get (Index::eqLowGain),  get (Index::eqLowQ),
             get (Index::eqMidFc),  get (Index::eqMidGain),  get (Index::eqMidQ),
             get (Index::eqHighFc), get (Index::eqHighGain), get (Index::eqHighQ) };
}

DistortionParameters PresetValues::getDistortionParameters() const noexcept
{
    return { get (Index::distInputGain), get (Index::distOutputGain),
             get (Index::distFilterFrequency), get (Index::distFilterGain) };
}

CompressorParameters PresetValues::getCompressorParameters() const noexcept
{
    return { get (Index::compressorThreshold), get (Index::compressorRatio), get (Index::compressorKnee),
             get (Index::compressorAttack), get (Index::compressorRelease),
             get (Index::compressorMakeup), get (Index::compressorMix) };
}

FlangerParameters PresetValues::getFlangerParameters() const noexcept
{
    return { get (Index::flangerMix), get (Index::flangerRate), get (Index::flangerDepth),
             get (Index::flangerFeedback), get (Index::flangerDelay) };
}

TremoloParameters PresetValues::getTremoloParameters() const noexcept
{
    return { get (Index::tremoloMix), get (Index::tremoloRate), get (Index::tremoloDepth), getInt (Index::tremoloWaveform) };
}

AutoPanParameters PresetValues::getAutoPanParameters() const noexcept
{
    return { get (Index::autoPanMix), get (Index::autoPanRate), get (Index::autoPanDepth) };
}
