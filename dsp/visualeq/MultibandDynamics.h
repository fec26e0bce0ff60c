#pragma once

#include "dsp/filters/Glide.h"
#include "dsp/filters/StateVariableSection.h"
#include "dsp/visualeq/LevelEnvelope.h"

namespace Vantrel::DSP
{

struct DynamicsParameters
{
    bool enabled = true;
    bool solo = false; // stored only
    bool mute = false;
    float threshold = -20.0f; // dB
    float ratio = 4.0f;
    float attack = 10.0f;     // ms
    float release = 100.0f;   // ms
    float knee = 6.0f;        // dB, whole width
    float makeupGain = 0.0f;  // dB
    bool autoMakeup = false;

    bool operator== (const DynamicsParameters& other) const noexcept;

    /** Every value within what a band can play; non-finite ones become the defaults. */
    DynamicsParameters limited() const noexcept;
};

/** The compressor of one frequency band. Both channels share one gain. */
class DynamicsProcessor
{
public:
    void prepare (double newSampleRate) noexcept;
    void reset() noexcept    { envelope.reset(); }

    /** Moves to the new settings within 20 ms. */
    void setParameters (const DynamicsParameters& newParameters) noexcept;
    void finishGlides() noexcept    { settings.finish(); }

    void processSample (ASPiK::StereoSample& sample) noexcept;

private:
    void update() noexcept;
    float calculateGainDb (float levelDb) const noexcept;

    DynamicsParameters parameters;
    double sampleRate = 44100.0;
    LevelEnvelope envelope;

    enum { threshold, slope, knee, steadyGainDb, presence, audibility, numSettings };
    ASPiK::Glide<numSettings> settings;
};

struct MultibandParameters
{
    int numBands = 3; // 1 to 4
    std::array<float, 3> crossoverFrequencies { 1000.0f, 1000.0f, 1000.0f }; // Hz
    std::array<DynamicsParameters, 4> bands;
};

/** Splits the sound into up to four bands and compresses each. The bands add up to the input's level at every frequency. */
class MultibandDynamics
{
public:
    void prepare (double newSampleRate) noexcept;
    void reset() noexcept;

    /** Moves to the new settings within 20 ms. */
    void setParameters (const MultibandParameters& newParameters, bool shouldBeActive) noexcept;
    void finishGlides() noexcept;

    /** False once it has come to rest switched off. */
    bool isSounding() const noexcept    { return mix.isMoving() || mix.getCurrent()[0] > 0.0; }

    void process (ASPiK::StereoSample* samples, int numSamples) noexcept;

private:
    /** Second-order Linkwitz-Riley, low and high from one filter. */
    struct Crossover
    {
        enum { logFrequency, amount };

        ASPiK::Glide<2> settings; // an amount of 0 leaves everything in the lower band
        ASPiK::StateVariableSection::Tuning tuning { 0.1, 2.0 };
        ASPiK::StateVariableSection section;
    };

    void finishSettings() noexcept;

    /** Leaves upper as it is and returns false when everything belongs to the lower band. */
    static bool split (Crossover& crossover, ASPiK::StereoSample& lower, ASPiK::StereoSample& upper) noexcept;

    double sampleRate = 44100.0;
    std::array<Crossover, 3> crossovers;
    std::array<DynamicsProcessor, 4> bands;
    ASPiK::Glide<1> mix;
};

} // namespace Vantrel::DSP
