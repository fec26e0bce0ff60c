#include "model/instrument/TestValues.h"

#include "model/IDs.h"
#include "services/AutomaticChange.h"

namespace
{
    const std::vector<std::pair<juce::Identifier, juce::var>>& getTestValues()
    {
        static const std::vector<std::pair<juce::Identifier, juce::var>> values
        {
            { IDs::attack, 0.1f },                { IDs::decay, 0.2f },
            { IDs::sustain, 0.7f },               { IDs::release, 0.3f },
            { IDs::lfoRate, 2.0 },                { IDs::lfoDepth, 0.5 },
            { IDs::lfoRouting, 0 },               { IDs::filterCutoff, 1000.0 },
            { IDs::filterSlope, 1 },              { IDs::drive, 0.3f },
            { IDs::driveOnOff, true },            { IDs::eqLowFc, 200.0 },
            { IDs::eqLowGain, 0.0 },              { IDs::eqLowQ, 0.7f },
            { IDs::eqMidFc, 1000.0 },             { IDs::eqMidGain, 0.0 },
            { IDs::eqMidQ, 0.7f },                { IDs::eqHighFc, 5000.0 },
            { IDs::eqHighGain, 0.0 },             { IDs::eqHighQ, 0.7f },
            { IDs::visualEQEnabled, true },       { IDs::distInputGain, 0.0 },
            { IDs::distOutputGain, 0.0 },         { IDs::distFilterFrequency, 1000.0 },
            { IDs::distFilterGain, 0.0 },         { IDs::gain, 0.0 },
            { IDs::limiterOnOff, true },          { IDs::compressorThreshold, -20.0 },
            { IDs::compressorRatio, 6.0 },        { IDs::compressorKnee, 2.0 },
            { IDs::compressorAttack, 0.003f },    { IDs::compressorRelease, 0.1f },
            { IDs::compressorMakeup, 0.0 },       { IDs::compressorMix, 50.0 },
            { IDs::chorusMix, 50.0 },             { IDs::chorusRate, 1.5 },
            { IDs::chorusDepth, 0.5 },            { IDs::phaserMix, 30.0 },
            { IDs::phaserRate, 2.0 },             { IDs::phaserDepth, 0.7f },
            { IDs::phaserFeedback, 0.3f },        { IDs::phaserCenterFreq, 1000.0 },
            { IDs::delayMix, 25.0 },              { IDs::delayTimeMSec, 250.0 },
            { IDs::delayFeedbackPct, 30.0 },      { IDs::reverbMix, 40.0 },
            { IDs::reverbSize, 0.5 },             { IDs::reverbDamping, 0.7f },
            { IDs::convReverbIR, 0 },             { IDs::convReverbMix, 20.0 },
            { IDs::synthEnabled, true },          { IDs::synthMode, true },
            { IDs::numVoices, 16 },               { IDs::glideTime, 0.1f },
            { IDs::pitchBendRange, 12 }
        };

        return values;
    }

    /** Holds the user's value; an empty text when the preset had none. */
    juce::Identifier getKeeper (const juce::Identifier& property)    { return "beforeTest_" + property.toString(); }

    void restore (juce::ValueTree preset, const juce::Identifier& property, const juce::var& testValue)
    {
        const auto keeper = getKeeper (property);

        if (! preset.hasProperty (keeper))
            return;

        const auto usersValue = preset[keeper];
        preset.removeProperty (keeper, nullptr);

        if (std::abs ((double) preset[property] - (double) testValue) > 1.0e-9)
            return;

        if (usersValue.toString().isEmpty())
            preset.removeProperty (property, nullptr);
        else
            preset.setProperty (property, usersValue, nullptr);
    }
}

void writeTestValues (juce::ValueTree preset, bool switchesSynthOn)
{
    const AutomaticChange borrowing;

    for (const auto& [property, testValue] : getTestValues())
    {
        if (property == IDs::synthEnabled && ! switchesSynthOn)
            continue;

        preset.setProperty (getKeeper (property), preset.getProperty (property, ""), nullptr);
        preset.setProperty (property, testValue, nullptr);
    }
}

void removeTestValues (juce::ValueTree tree)
{
    const AutomaticChange returning;

    if (tree.hasType (IDs::PRESET))
        for (const auto& [property, testValue] : getTestValues())
            restore (tree, property, testValue);

    for (const auto& child : tree)
        if (child.hasType (IDs::INSTRUMENT) || child.hasType (IDs::PRESET))
            removeTestValues (child);
}

void removeTestValue (juce::ValueTree preset, const juce::Identifier& property)
{
    const AutomaticChange returning;

    for (const auto& [name, testValue] : getTestValues())
        if (name == property)
            restore (preset, property, testValue);
}
