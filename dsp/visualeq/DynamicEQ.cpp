#include "dsp/visualeq/DynamicEQ.h"

namespace Vantrel::DSP
{

namespace
{

float limitOrDefault (float value, float lowest, float highest, float defaultValue) noexcept
{
    return std::isfinite (value) ? juce::jlimit (lowest, highest, value) : defaultValue;
}

bool isUsableRate (double sampleRate) noexcept    { return std::isfinite (sampleRate) && sampleRate > 1000.0; }

} // namespace

bool DynamicEQBandParameters::operator== (const DynamicEQBandParameters& other) const noexcept
{
    using juce::exactlyEqual;
    return enabled == other.enabled
        && mode == other.mode
        && exactlyEqual (frequency, other.frequency)
        && exactlyEqual (q, other.q)
        && exactlyEqual (threshold, other.threshold)
        && exactlyEqual (ratio, other.ratio)
        && exactlyEqual (attack, other.attack)
        && exactlyEqual (release, other.release)
        && exactlyEqual (maxGain, other.maxGain);
}

DynamicEQBandParameters DynamicEQBandParameters::limitedTo (double sampleRate) const noexcept
{
    const DynamicEQBandParameters defaults;
    const auto highestFrequency = juce::jlimit (40.0f, 20000.0f, isUsableRate (sampleRate) ? 0.45f * (float) sampleRate : 19845.0f);

    auto limited = *this;
    limited.frequency = limitOrDefault (frequency, 20.0f, highestFrequency, juce::jmin (defaults.frequency, highestFrequency));
    limited.q = limitOrDefault (q, 0.1f, 20.0f, defaults.q);
    limited.threshold = limitOrDefault (threshold, -100.0f, 24.0f, defaults.threshold);
    limited.ratio = limitOrDefault (ratio, 1.0f, 40.0f, defaults.ratio);
    limited.attack = limitOrDefault (attack, 0.1f, 2000.0f, defaults.attack);
    limited.release = limitOrDefault (release, 1.0f, 5000.0f, defaults.release);
    limited.maxGain = limitOrDefault (std::abs (maxGain), 0.0f, 60.0f, defaults.maxGain);
    limited.mode = juce::jlimit ((int) compressAbove, (int) expandBelow, mode);
    return limited;
}

void DynamicEQBand::prepare (double newSampleRate) noexcept
{
    sampleRate = isUsableRate (newSampleRate) ? newSampleRate : 44100.0;
    tuning.prepare (sampleRate);
    gain.prepare (sampleRate);
    parameters = requested.limitedTo (sampleRate);
    updateCoefficients();
    finishGlides();
    reset();
}

void DynamicEQBand::reset() noexcept
{
    envelope.reset();

    for (auto& channel : channels)
    {
        channel.detector.reset();
        channel.filter.reset();
    }
}

void DynamicEQBand::setParameters (const DynamicEQBandParameters& newParameters) noexcept
{
    if (newParameters == requested)
        return;

    if (! isSounding())
        reset();

    requested = newParameters;
    parameters = requested.limitedTo (sampleRate);
    updateCoefficients();
    gain.settingsChanged();
}

void DynamicEQBand::setEnabled (bool shouldBeEnabled) noexcept
{
    auto changed = requested;
    changed.enabled = shouldBeEnabled;
    setParameters (changed);
}

void DynamicEQBand::updateCoefficients() noexcept
{
    envelope.setTimes (parameters.attack, parameters.release, sampleRate);
    tuning.glideTo ({ std::log (std::tan (juce::MathConstants<double>::pi * parameters.frequency / sampleRate)), 1.0 / parameters.q });
}

void DynamicEQBand::finishGlides() noexcept
{
    tuning.finish();
    frequency = std::exp (tuning.getCurrent()[logFrequency]);
    detectorTuning = { frequency, tuning.getCurrent()[damping] };
    gain.finish();
    tunedGainDb = std::numeric_limits<float>::max(); // tunes the filter with the next sample
}

float DynamicEQBand::calculateGainDb (float levelDb) const noexcept
{
    const auto above = levelDb - parameters.threshold;

    switch (parameters.mode)
    {
        case DynamicEQBandParameters::compressAbove:
            return above > 0.0f ? juce::jmax (-parameters.maxGain, -above * (1.0f - 1.0f / parameters.ratio)) : 0.0f;

        case DynamicEQBandParameters::expandAbove:
            return above > 0.0f ? juce::jmin (parameters.maxGain, above * (parameters.ratio - 1.0f)) : 0.0f;

        case DynamicEQBandParameters::expandBelow:
            return above < 0.0f ? juce::jmax (-parameters.maxGain, above * parameters.ratio) : 0.0f;

        default:
            return 0.0f;
    }
}

void DynamicEQBand::processSample (float& left, float& right) noexcept
{
    if (! isSounding())
        return;

    if (! std::isfinite (left))     left = 0.0f;
    if (! std::isfinite (right))    right = 0.0f;

    const auto isMoving = tuning.isMoving();

    if (isMoving)
    {
        const auto& values = tuning.advance();
        frequency = std::exp (values[logFrequency]);
        detectorTuning = { frequency, values[damping] };
    }

    const auto width = tuning.getCurrent()[damping];
    const auto detectedLeft = width * channels[0].detector.process (left, detectorTuning).band;
    const auto detectedRight = width * channels[1].detector.process (right, detectorTuning).band;
    const auto levelDb = envelope.process ((float) juce::jmax (std::abs (detectedLeft), std::abs (detectedRight)));
    const auto gainDb = gain.process (parameters.enabled ? calculateGainDb (levelDb) : 0.0f);

    if (isMoving || ! juce::exactlyEqual (gainDb, tunedGainDb))
    {
        // A boost adds to the band-pass, a cut narrows it as well: both have the shape that the same gain gives a fixed bell.
        const auto amplitude = std::exp (gainDb * 0.11512925464970229);
        const auto filterDamping = amplitude < 1.0 ? width / amplitude : width;
        filterTuning = { frequency, filterDamping };
        bandAmount = (amplitude - 1.0) * filterDamping;
        tunedGainDb = gainDb;
    }

    const auto newLeft = (float) (left + bandAmount * channels[0].filter.process (left, filterTuning).band);
    const auto newRight = (float) (right + bandAmount * channels[1].filter.process (right, filterTuning).band);

    if (! std::isfinite (newLeft + newRight))
    {
        reset();
        return;
    }

    left = newLeft;
    right = newRight;
}

} // namespace Vantrel::DSP
