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
}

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
    settings.prepare (sampleRate);
    update();
    finishGlides();
    reset();
}

void DynamicEQBand::reset() noexcept
{
    envelope.reset();
    detector.reset();
    filter.reset();
}

void DynamicEQBand::setParameters (const DynamicEQBandParameters& newParameters) noexcept
{
    if (newParameters == requested)
        return;

    if (! isSounding())
        reset();

    requested = newParameters;
    update();
}

void DynamicEQBand::setEnabled (bool shouldBeEnabled) noexcept
{
    auto changed = requested;
    changed.enabled = shouldBeEnabled;
    setParameters (changed);
}

void DynamicEQBand::update() noexcept
{
    parameters = requested.limitedTo (sampleRate);
    envelope.setTimes (parameters.attack, parameters.release, sampleRate);

    const auto getShare = [&] (int mode) { return parameters.enabled && parameters.mode == mode ? 1.0 : 0.0; };

    settings.glideTo ({ std::log (std::tan (juce::MathConstants<double>::pi * parameters.frequency / sampleRate)),
                        -std::log (parameters.q),
                        parameters.threshold,
                        parameters.ratio,
                        parameters.maxGain,
                        getShare (DynamicEQBandParameters::compressAbove),
                        getShare (DynamicEQBandParameters::expandAbove),
                        getShare (DynamicEQBandParameters::expandBelow) });
}

void DynamicEQBand::finishGlides() noexcept
{
    settings.finish();
    tuneDetector();
    tuneFilter();
}

void DynamicEQBand::tuneDetector() noexcept
{
    frequency = std::exp (settings.getCurrent()[logFrequency]);
    damping = std::exp (settings.getCurrent()[logDamping]);
    detectorTuning = { frequency, damping };
}

/** A boost adds to the band-pass, a cut narrows it as well: the shape that a bell of the same gain has. */
void DynamicEQBand::tuneFilter() noexcept
{
    const auto amplitude = toAmplitude (gainDb);
    const auto width = damping / juce::jmin (1.0f, amplitude);
    filterTuning = { frequency, width };
    bandAmount = (amplitude - 1.0f) * width;
}

float DynamicEQBand::calculateGainDb (float levelDb) const noexcept
{
    const auto& s = settings.getCurrent();
    const auto above = levelDb - s[threshold];
    auto result = 0.0;

    if (above > 0.0)
    {
        if (s[compressing] > 0.0)
            result += s[compressing] * juce::jmax (-s[maxGain], -above * (1.0 - 1.0 / s[ratio]));

        result += s[expandingAbove] * juce::jmin (s[maxGain], above * (s[ratio] - 1.0));
    }
    else
    {
        result += s[expandingBelow] * juce::jmax (-s[maxGain], above * s[ratio]);
    }

    return (float) result;
}

void DynamicEQBand::processSample (ASPiK::StereoSample& sample) noexcept
{
    const auto isMoving = settings.isMoving();

    if (isMoving)
    {
        settings.advance();
        tuneDetector();
    }

    const auto detected = detector.process (sample, detectorTuning).band;
    const auto level = damping * juce::jmax (std::abs (detected[0]), std::abs (detected[1]));
    const auto newGainDb = calculateGainDb (envelope.process ((float) level));

    if (isMoving || ! juce::exactlyEqual (newGainDb, gainDb))
    {
        gainDb = newGainDb;
        tuneFilter();
    }

    const auto band = filter.process (sample, filterTuning).band;

    for (size_t c = 0; c < sample.size(); ++c)
        sample[c] += bandAmount * band[c];
}

} // namespace Vantrel::DSP
