#include "dsp/visualeq/TransientShaper.h"

#include "dsp/visualeq/LevelEnvelope.h"

namespace Vantrel::DSP
{

bool TransientShaperParameters::operator== (const TransientShaperParameters& other) const noexcept
{
    using juce::exactlyEqual;
    return enabled == other.enabled
        && exactlyEqual (attackAmount, other.attackAmount)
        && exactlyEqual (sustainAmount, other.sustainAmount)
        && exactlyEqual (attackTime, other.attackTime)
        && exactlyEqual (releaseTime, other.releaseTime)
        && exactlyEqual (outputGain, other.outputGain);
}

void TransientShaper::prepare (double newSampleRate) noexcept
{
    sampleRate = newSampleRate;
    gain.prepare (sampleRate);
    update();
    reset();
}

void TransientShaper::reset() noexcept
{
    fast = slow = transient = 0.0f;
}

void TransientShaper::setParameters (const TransientShaperParameters& newParameters, bool shouldBeActive) noexcept
{
    if (newParameters == requested && shouldBeActive == active)
        return;

    if (! isSounding())
    {
        reset();
        gain.jumpTo (1.0f);
    }

    requested = newParameters;
    active = shouldBeActive;
    update();
    gain.settingsChanged();
}

void TransientShaper::update() noexcept
{
    const auto limit = [] (float value, float lowest, float highest, float defaultValue)
    {
        return std::isfinite (value) ? juce::jlimit (lowest, highest, value) : defaultValue;
    };

    const TransientShaperParameters defaults;
    parameters.attackAmount = limit (requested.attackAmount, -100.0f, 100.0f, defaults.attackAmount);
    parameters.sustainAmount = limit (requested.sustainAmount, -100.0f, 100.0f, defaults.sustainAmount);
    parameters.attackTime = limit (requested.attackTime, 0.01f, 5000.0f, defaults.attackTime);
    parameters.releaseTime = limit (requested.releaseTime, 0.01f, 5000.0f, defaults.releaseTime);
    outputAmplitude = juce::Decibels::decibelsToGain (limit (requested.outputGain, -60.0f, 60.0f, defaults.outputGain));

    fastRelease = smoothingFactor (parameters.attackTime, sampleRate);
    slowFactor = smoothingFactor (parameters.releaseTime, sampleRate);
    transientRise = smoothingFactor (1.0f, sampleRate);
    transientFall = smoothingFactor (0.5f * parameters.releaseTime, sampleRate);
}

float TransientShaper::calculateGain() const noexcept
{
    auto result = outputAmplitude;
    const auto attackShare = juce::jlimit (0.0f, 1.0f, 10.0f * transient);

    if (const auto amount = parameters.attackAmount * 0.01f; std::abs (amount) > 0.0001f)
        result *= 1.0f + (amount > 0.0f ? 2.0f : 1.0f) * amount * attackShare;

    if (const auto amount = parameters.sustainAmount * 0.01f; std::abs (amount) > 0.0001f)
        result *= 1.0f + (amount > 0.0f ? 1.0f : 0.8f) * amount * (1.0f - attackShare);

    return result;
}

void TransientShaper::processSample (float& left, float& right) noexcept
{
    const auto level = juce::jmax (std::abs (left), std::abs (right));
    fast = level > fast ? level : fast + fastRelease * (level - fast);
    slow += slowFactor * (level - slow);

    const auto difference = fast - slow;
    transient += (difference > transient ? transientRise : transientFall) * (difference - transient);

    const auto amplitude = gain.process (active ? calculateGain() : 1.0f);
    left *= amplitude;
    right *= amplitude;
}

} // namespace Vantrel::DSP
