#include "dsp/MeterLevel.h"

struct MeterLevelTests final : public juce::UnitTest
{
    MeterLevelTests() : UnitTest ("Meter levels", "dsp") {}

    void runTest() override
    {
        beginTest ("a peak in the shortest block is seen, and falls by 24 dB a second, also when no block follows");

        MeterLevel level;
        const auto expectLevel = [&] (juce::uint32 timeMs, float decibels) { expectWithinAbsoluteError (level.get (timeMs), decibels, 0.01f); };

        level.show (1.0f, 5000);
        level.show (0.01f, 5001);
        expectLevel (5010, -0.24f);
        expectLevel (6000, -24.0f);

        expectLevel (4999, 0.0f); // read while the next peak came

        level.show (0.5f, 6000);
        expectLevel (6000, -6.02f);
        expectLevel (60000, -60.0f);

        beginTest ("what is no number counts as silence, and nothing is louder than 12 dB");

        level.show (std::numeric_limits<float>::quiet_NaN(), 60000);
        expectLevel (60000, -60.0f);
        level.show (100.0f, 60000);
        expectLevel (60000, 12.0f);
    }
};

static MeterLevelTests meterLevelTests;
