#include "tests/dsp/TestRack.h"

/** Turns every setting while a sine plays and looks for jumps in the sound. */
class EffectSmoothnessTests final : public juce::UnitTest
{
public:
    EffectSmoothnessTests() : juce::UnitTest ("Effects move without clicks", "dsp") {}

    void runTest() override
    {
        struct Stage
        {
            const char* name;
            std::initializer_list<TestRack::Setting> settings; // under which the others are heard
            std::initializer_list<int> turned;
        };

        using namespace Index;

        for (const auto& stage : { Stage { "drive", { { driveOnOff, 1 } }, { driveOnOff, drive } },
                                   Stage { "filter", { { filterType, 1 }, { filterCutoff, 1000 } },
                                           { filterType, filterCutoff, filterSlope } },
                                   Stage { "steep high-pass", { { filterType, 2 }, { filterSlope, 3 } }, { filterType, filterCutoff } },
                                   Stage { "chorus", { { chorusMix, 100 }, { chorusRate, 5 } }, { chorusMix, chorusRate, chorusDepth } },
                                   Stage { "phaser", { { phaserMix, 50 }, { phaserRate, 5 }, { phaserFeedback, 50 } },
                                           { phaserMix, phaserRate, phaserDepth, phaserFeedback, phaserCenterFreq } },
                                   Stage { "delay", { { delayMix, 50 }, { delayTimeMSec, 20 } }, { delayMix, delayFeedbackPct } },
                                   Stage { "reverb", { { reverbMix, 50 } }, { reverbMix, reverbSize, reverbDamping } },
                                   Stage { "convolution", { { convReverbMix, 50 } }, { convReverbMix, convReverbIR } },
                                   Stage { "equalizer", { { eqLowGain, 12 }, { eqMidGain, 12 }, { eqHighGain, -12 } },
                                           { eqLowGain, eqLowFc, eqMidGain, eqMidFc, eqMidQ, eqHighGain, eqHighFc } },
                                   Stage { "distortion", { { distInputGain, 12 }, { distFilterGain, 12 } },
                                           { distInputGain, distOutputGain, distFilterFrequency, distFilterGain } },
                                   Stage { "gain", {}, { gain } },
                                   Stage { "limiter", {}, { limiterOnOff } },
                                   Stage { "compressor", { { compressorMix, 100 }, { compressorRatio, 10 }, { compressorThreshold, -30 } },
                                           { compressorMix, compressorThreshold, compressorRatio, compressorAttack,
                                             compressorRelease, compressorMakeup } },
                                   Stage { "flanger", { { flangerMix, 50 }, { flangerRate, 5 }, { flangerFeedback, 50 } },
                                           { flangerMix, flangerRate, flangerDepth, flangerFeedback } },
                                   Stage { "tremolo", { { tremoloMix, 100 }, { tremoloDepth, 100 }, { tremoloRate, 5 } },
                                           { tremoloMix, tremoloRate, tremoloDepth } },
                                   Stage { "auto-pan", { { autoPanMix, 100 }, { autoPanDepth, 100 }, { autoPanRate, 5 } },
                                           { autoPanMix, autoPanRate, autoPanDepth } } })
        {
            beginTest (stage.name);

            for (const auto setting : stage.turned)
            {
                TestRack rack (stage.settings);
                rack.rack.bypassMasterGain = false;
                testSetting (rack, setting);
            }
        }
    }

private:
    void testSetting (TestRack& rack, int setting)
    {
        const auto isContinuous = lTypes[(size_t) setting] == continuousParameter;
        const auto numChoices = lTypes[(size_t) setting] == toggleParameter ? 2 : lChoices[(size_t) setting].size();
        const auto numPositions = isContinuous ? 21 : numChoices;

        const auto turnTo = [&] (double share)
        {
            rack.set (setting, isContinuous ? (double) lParamRanges[(size_t) setting].convertFrom0to1 ((float) share)
                                            : std::round (share * (numChoices - 1)));
        };

        // What the sine does by itself with the setting at rest; some are loudest between their ends.
        auto atRest = 0.0f;

        for (int i = 0; i < numPositions; ++i)
        {
            turnTo ((double) i / (numPositions - 1));
            play (rack, 0.6);
            atRest = juce::jmax (atRest, play (rack, 0.4));
        }

        auto turning = 0.0f;

        for (const auto share : { 0.0, 1.0, 0.0, 0.5, 1.0, 0.5 }) // at once
        {
            turnTo (share);
            turning = juce::jmax (turning, play (rack, 0.25));
        }

        for (int i = 0; i <= 100; ++i) // by hand
        {
            turnTo (std::abs (1.0 - 0.02 * i));
            turning = juce::jmax (turning, play (rack, 0.005));
        }

        // Echoes of the old and the new feedback add up for a while.
        const auto allowed = setting == Index::delayFeedbackPct || setting == Index::flangerFeedback ? 1.5f : 1.1f;
        expectLessThan (turning, allowed * atRest, linkIDs[(size_t) setting]);
        expect (rack.offence == nullptr, linkIDs[(size_t) setting] + ": " + juce::String (rack.offence));
    }

    /** The largest step from one sample to the next. */
    float play (TestRack& rack, double seconds)
    {
        auto largest = 0.0f;

        for (auto left = (int) (seconds * rack.sampleRate); left > 0;)
        {
            static constexpr int blockSizes[] { 32, 64, 333, 512, 4096 };
            juce::AudioBuffer<float> block (2, juce::jmin (left, blockSizes[random.nextInt (5)]));

            for (int i = 0; i < block.getNumSamples(); ++i, ++position)
            {
                const auto angle = juce::MathConstants<float>::twoPi * 440.7f * (float) (position % 480000) / 48000.0f;

                for (int channel = 0; channel < 2; ++channel)
                    block.setSample (channel, i, 0.25f * std::sin (angle));
            }

            rack.process (block);

            for (size_t channel = 0; channel < 2; ++channel)
            {
                for (int i = 0; i < block.getNumSamples(); ++i)
                {
                    const auto sample = block.getSample ((int) channel, i);
                    largest = juce::jmax (largest, std::abs (sample - last[channel]));
                    last[channel] = sample;
                }
            }

            left -= block.getNumSamples();
        }

        return largest;
    }

    juce::Random random { 3 };
    int position = 0;
    float last[2] {};
};

static EffectSmoothnessTests effectSmoothnessTests;
