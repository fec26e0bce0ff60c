#include "dsp/visualeq/MultibandDynamics.h"

#include "dsp/filters/FilterDesign.h"

namespace Vantrel::DSP
{

bool DynamicsParameters::operator== (const DynamicsParameters& other) const noexcept
{
    using juce::exactlyEqual;
    return enabled == other.enabled
        && solo == other.solo
        && mute == other.mute
        && autoMakeup == other.autoMakeup
        && exactlyEqual (threshold, other.threshold)
        && exactlyEqual (ratio, other.ratio)
        && exactlyEqual (attack, other.attack)
        && exactlyEqual (release, other.release)
        && exactlyEqual (knee, other.knee)
        && exactlyEqual (makeupGain, other.makeupGain);
}

DynamicsParameters DynamicsParameters::limited() const noexcept
{
    const auto limit = [] (float value, float lowest, float highest, float defaultValue)
    {
        return std::isfinite (value) ? juce::jlimit (lowest, highest, value) : defaultValue;
    };

    const DynamicsParameters defaults;
    auto result = *this;
    result.threshold = limit (threshold, -100.0f, 24.0f, defaults.threshold);
    result.ratio = limit (ratio, 1.0f, 1000.0f, defaults.ratio);
    result.attack = limit (attack, 0.01f, 5000.0f, defaults.attack);
    result.release = limit (release, 0.01f, 5000.0f, defaults.release);
    result.knee = limit (knee, 0.0f, 60.0f, defaults.knee);
    result.makeupGain = limit (makeupGain, -60.0f, 60.0f, defaults.makeupGain);
    return result;
}

void DynamicsProcessor::prepare (double newSampleRate) noexcept
{
    sampleRate = newSampleRate;
    settings.prepare (sampleRate);
    update();
    finishGlides();
    reset();
}

void DynamicsProcessor::setParameters (const DynamicsParameters& newParameters) noexcept
{
    if (newParameters == parameters)
        return;

    parameters = newParameters;
    update();
}

void DynamicsProcessor::update() noexcept
{
    const auto p = parameters.limited();
    const auto newSlope = 1.0 / p.ratio - 1.0;

    envelope.setTimes (p.attack, p.release, sampleRate);
    settings.glideTo ({ p.threshold,
                        newSlope,
                        p.knee,
                        p.makeupGain + (p.autoMakeup ? 0.5 * newSlope * p.threshold : 0.0),
                        p.enabled ? 1.0 : 0.0,
                        p.mute ? 0.0 : 1.0 });
}

float DynamicsProcessor::calculateGainDb (float levelDb) const noexcept
{
    const auto& s = settings.getCurrent();
    const auto above = levelDb - s[threshold];
    const auto halfKnee = 0.5 * s[knee];
    auto reduction = 0.0;

    if (std::abs (above) < halfKnee)
        reduction = s[slope] * juce::square (above + halfKnee) / (2.0 * s[knee]);
    else if (above > 0.0)
        reduction = s[slope] * above;

    return (float) (s[presence] * (reduction + s[steadyGainDb]));
}

void DynamicsProcessor::processSample (ASPiK::StereoSample& sample) noexcept
{
    settings.advance();
    const auto gainDb = calculateGainDb (envelope.process ((float) juce::jmax (std::abs (sample[0]), std::abs (sample[1]))));
    const auto amplitude = settings.getCurrent()[audibility] * (juce::exactlyEqual (gainDb, 0.0f) ? 1.0f : toAmplitude (gainDb));
    sample[0] *= amplitude;
    sample[1] *= amplitude;
}

void MultibandDynamics::prepare (double newSampleRate) noexcept
{
    sampleRate = newSampleRate;
    mix.prepare (sampleRate);

    for (auto& crossover : crossovers)
        crossover.settings.prepare (sampleRate);

    for (auto& band : bands)
        band.prepare (sampleRate);

    reset();
}

void MultibandDynamics::reset() noexcept
{
    for (auto& crossover : crossovers)
        crossover.section.reset();

    for (auto& band : bands)
        band.reset();
}

void MultibandDynamics::setParameters (const MultibandParameters& newParameters, bool shouldBeActive) noexcept
{
    const auto wasSounding = isSounding();

    if (! shouldBeActive && ! wasSounding)
        return;

    mix.glideTo ({ shouldBeActive ? 1.0 : 0.0 });

    for (size_t i = 0; i < crossovers.size(); ++i)
    {
        const auto wanted = newParameters.crossoverFrequencies[i];
        const auto frequency = ASPiK::limitToSampleRate (std::isfinite (wanted) ? juce::jmax (20.0f, wanted) : 1000.0f, sampleRate);
        const auto logFrequency = std::log (std::tan (juce::MathConstants<double>::pi * frequency / sampleRate));
        auto& settings = crossovers[i].settings;

        // A crossover turns the phase of what it passes on its way: faster than an octave in 20 ms, that bends the pitch.
        const auto octaves = std::abs (logFrequency - settings.getCurrent()[Crossover::logFrequency]) / std::log (2.0);
        settings.glideTo ({ logFrequency, (int) i < newParameters.numBands - 1 ? 1.0 : 0.0 }, juce::jmax (1.0, octaves));
    }

    for (size_t i = 0; i < bands.size(); ++i)
        bands[i].setParameters (newParameters.bands[i]);

    if (! wasSounding)
    {
        reset();
        finishSettings();
    }
}

void MultibandDynamics::finishGlides() noexcept
{
    mix.finish();
    finishSettings();
}

void MultibandDynamics::finishSettings() noexcept
{
    for (auto& crossover : crossovers)
        crossover.settings.finish();

    for (auto& band : bands)
        band.finishGlides();
}

void MultibandDynamics::process (ASPiK::StereoSample* samples, int numSamples) noexcept
{
    for (auto& crossover : crossovers)
        crossover.tuning = { std::exp (crossover.settings.getCurrent()[Crossover::logFrequency]), 2.0 };

    for (int i = 0; i < numSamples; ++i)
    {
        auto rest = samples[i];
        ASPiK::StereoSample sum {};

        for (size_t b = 0; b < bands.size(); ++b)
        {
            auto band = rest;
            const auto isLast = b == crossovers.size() || ! split (crossovers[b], band, rest);

            bands[b].processSample (band);
            sum[0] += band[0];
            sum[1] += band[1];

            if (isLast)
                break;
        }

        const auto amount = mix.advance()[0];

        for (size_t c = 0; c < sum.size(); ++c)
            samples[i][c] += amount * (sum[c] - samples[i][c]);
    }
}

bool MultibandDynamics::split (Crossover& crossover, ASPiK::StereoSample& lower, ASPiK::StereoSample& upper) noexcept
{
    if (crossover.settings.isMoving())
        crossover.tuning = { std::exp (crossover.settings.advance()[Crossover::logFrequency]), 2.0 };

    const auto amount = crossover.settings.getCurrent()[Crossover::amount];

    if (amount <= 0.0)
        return false;

    const auto x = upper;
    const auto output = crossover.section.process (x, crossover.tuning);

    for (size_t c = 0; c < x.size(); ++c)
    {
        lower[c] = x[c] + amount * (output.low[c] - x[c]);
        // Turned over: the two halves of such a crossover meet in opposite phase and would cancel.
        upper[c] = amount * (2.0 * output.band[c] + output.low[c] - x[c]);
    }

    return true;
}

} // namespace Vantrel::DSP
