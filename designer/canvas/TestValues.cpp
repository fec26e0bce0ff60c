#include "designer/DesignerHost.h"
#include "designer/canvas/TestValues.h"
#include "model/IDs.h"
#include "model/instrument/PresetParameters.h"
#include "services/RUndoManager.h"

namespace
{
    using Values = std::vector<std::pair<juce::Identifier, juce::var>>;

    const Values& getEffectValues()
    {
        static const Values values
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
            { IDs::convReverbIR, 0 },             { IDs::convReverbMix, 20.0 }
        };

        return values;
    }

    const Values& getSynthValues()
    {
        static const Values values { { IDs::synthMode, true }, { IDs::numVoices, 16 }, { IDs::glideTime, 0.1f }, { IDs::pitchBendRange, 12 } };
        return values;
    }
}

void writeTestValues (DesignerHost& host)
{
    constexpr int synthModule = 1;
    auto* preset = host.getCurrentPreset();

    if (preset == nullptr)
        return;

    auto& node = preset->getPresetState();
    const auto write = [&node] (const Values& values)
    {
        for (const auto& [property, value] : values)
            node.setProperty (property, value, RUndoManager::get());
    };

    RUndoManager::newTransaction ("Test values");
    write (getEffectValues());

    if (host.getActiveAudioModule() == synthModule || node[IDs::synthEnabled])
    {
        node.setProperty (IDs::synthEnabled, true, RUndoManager::get());
        host.setActiveAudioModule (synthModule);
    }

    write (getSynthValues());
    RUndoManager::newTransaction ({}); // what comes next stays apart
}
