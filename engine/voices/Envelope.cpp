/*
 * Computes a note's level from step to step: a linear attack, an exponential approach to the
 * sustain level, an exponential release and a short linear fade to 0. The setters only prepare
 * slopes and factors; advance applies them and moves from stage to stage. Once the level has run
 * out in release or fade, the stage becomes idle.
 */
#include "engine/voices/Envelope.h"

#include "engine/voices/ControlSteps.h"

namespace voices
{
    namespace
    {
        constexpr float shortestRelease = 0.003f, lastPartOfRelease = 0.001f; // seconds
        constexpr float minus60dBLog = -6.9077553f;
    }

    void Envelope::Curve::set (float seconds, double rate) noexcept
    {
        // The distance left shrinks to a thousandth, or -60 dB, in the given time. At least one
        // sample avoids a division by 0.
        perSampleLog = minus60dBLog / (float) juce::jmax (1.0, seconds * rate);
        perStep = std::exp (perSampleLog * (float) controlStep);
    }

    float Envelope::Curve::over (int numSamples) const noexcept
    {
        return numSamples == controlStep ? perStep : std::exp (perSampleLog * (float) numSamples);
    }

    void Envelope::prepare (double newSampleRate) noexcept
    {
        sampleRate = newSampleRate;
        stage = Stage::idle;
        level = 0.0f;
        updateCurves();
    }

    void Envelope::setSettings (const Settings& newSettings) noexcept
    {
        if (newSettings == settings)
            return;

        settings = newSettings;
        updateCurves();
    }

    void Envelope::updateCurves() noexcept
    {
        // The minimum also keeps the release longer than its last part, so the exponent below
        // stays negative.
        const auto release = juce::jmax (shortestRelease, settings.release);

        attackPerSample = 1.0f / (float) juce::jmax (1.0, settings.attack * sampleRate);
        decayCurve.set (settings.decay, sampleRate);
        releaseCurve.set (release, sampleRate);
        // The share of the level left 1 ms before the release time is over: about 0.01 for 3 ms.
        releaseTail = std::exp (minus60dBLog * (release - lastPartOfRelease) / release);
    }

    void Envelope::start (float fromLevel) noexcept
    {
        stage = Stage::attack;
        level = settings.attack * sampleRate < 1.0 ? 1.0f : fromLevel;
    }

    void Envelope::release() noexcept
    {
        // A second release must not set lastLinearLevel anew from a level that has already fallen.
        if (stage == Stage::idle || isReleasing())
            return;

        stage = Stage::release;
        lastLinearLevel = level * releaseTail;
    }

    void Envelope::fadeOut (float seconds) noexcept
    {
        // A release may be cut short by a fade, but a running fade keeps its slope.
        if (stage == Stage::idle || stage == Stage::fade)
            return;

        stage = Stage::fade;
        fadePerSample = level / (float) juce::jmax (1.0, seconds * sampleRate);
    }

    float Envelope::advance (int numSamples) noexcept
    {
        stageAtStepStart = stage;

        if (stage == Stage::attack)
        {
            // With 441 samples of attack, 13 steps of 32 leave 25 to go; the other 7 samples of
            // the next step already belong to the decay.
            const auto needed = juce::jmax (0, (int) std::ceil ((1.0f - level) / attackPerSample));

            if (needed > numSamples)
                return level += attackPerSample * (float) numSamples;

            level = 1.0f;
            stage = Stage::hold;
            numSamples -= needed;
        }

        // Decay and sustain are one stage, so a changed sustain level is approached at the speed
        // of the decay.
        if (stage == Stage::hold)
            return level = settings.sustain + (level - settings.sustain) * decayCurve.over (numSamples);

        if (stage == Stage::release)
        {
            level *= releaseCurve.over (numSamples);

            if (level <= lastLinearLevel)
                fadeOut (lastPartOfRelease);
        }
        else if (stage == Stage::fade)
        {
            level -= fadePerSample * (float) numSamples;
        }

        // A fade may overshoot below 0 within a step, which ends here too.
        if (level <= 1.0e-6f && isReleasing())
        {
            level = 0.0f;
            stage = Stage::idle;
        }

        return level;
    }
}
