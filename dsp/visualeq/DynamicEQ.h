#pragma once

#include "dsp/filters/Glide.h"
#include "dsp/filters/StateVariableSection.h"
#include "dsp/visualeq/LevelEnvelope.h"

namespace Vantrel::DSP
{

struct DynamicEQBandParameters
{
    enum Mode
    {
        compressAbove,
        expandAbove,
        expandBelow
    };

    bool enabled = true;
    float frequency = 1000.0f; // Hz
    float q = 1.0f;
    float threshold = -20.0f;  // dB
    float ratio = 4.0f;
    float attack = 10.0f;      // ms
    float release = 100.0f;    // ms
    float maxGain = 12.0f;     // dB, up or down
    int mode = compressAbove;

    bool operator== (const DynamicEQBandParameters& other) const noexcept;

    /** Every value within what a band can play at this rate; non-finite ones become the defaults. */
    DynamicEQBandParameters limitedTo (double sampleRate) const noexcept;
};

/** A peak filter whose gain follows the level in its own frequency band. */
class DynamicEQBand
{
public:
    /** Clears the envelope and the filters; the settings hold at once. */
    void prepare (double newSampleRate) noexcept;
    void reset() noexcept;

    /** Moves to the new settings within 20 ms. */
    void setParameters (const DynamicEQBandParameters& newParameters) noexcept;
    void setEnabled (bool shouldBeEnabled) noexcept;
    const DynamicEQBandParameters& getParameters() const noexcept    { return parameters; }
    void finishGlides() noexcept;

    /** False once a disabled band has come to rest: it then changes nothing. */
    bool isSounding() const noexcept    { return parameters.enabled || settings.isMoving(); }

    void processSample (ASPiK::StereoSample& sample) noexcept;

private:
    void update() noexcept;
    void tuneDetector() noexcept;
    void tuneFilter() noexcept;
    float calculateGainDb (float levelDb) const noexcept;

    DynamicEQBandParameters requested, parameters;
    double sampleRate = 44100.0;
    LevelEnvelope envelope;

    /** How much each mode has to say is a number of its own: modes fade into each other, and all are 0 while disabled. */
    enum { logFrequency, logDamping, threshold, ratio, maxGain, compressing, expandingAbove, expandingBelow, numSettings };
    ASPiK::Glide<numSettings> settings;

    ASPiK::StateVariableSection detector, filter;
    ASPiK::StateVariableSection::Tuning detectorTuning { 0.1, 1.0 }, filterTuning { 0.1, 1.0 };
    double frequency = 0.1, damping = 1.0;
    double bandAmount = 0.0; // how much of the filter's band-pass is added to the input
    float gainDb = 0.0f;
};

} // namespace Vantrel::DSP
