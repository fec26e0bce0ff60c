#include "engine/sampler/SampleVoice.h"

namespace
{
    constexpr float edgeAttack = 0.0005f, edgeRelease = 0.003f; // seconds that round a sample's hard edges
    constexpr float smoothingSeconds = 0.02f;                   // from silence to full level

    constexpr juce::uint64 toPosition (int frame) noexcept    { return (juce::uint64) frame << 32; }
    constexpr float toFrames (juce::uint64 position) noexcept  { return (float) ((double) position / 4294967296.0); }

    constexpr auto halfPhase = juce::uint64 (1) << (31 - SincWeights::phaseBits); // rounds to the nearest phase

   #if JUCE_USE_SSE_INTRINSICS
    /** Sums pairs of left and right. */
    void readStereo (const float* frames, const float* weights, float& left, float& right) noexcept
    {
        const auto product = [=] (int i) { return _mm_mul_ps (_mm_loadu_ps (frames + i), _mm_load_ps (weights + i)); };
        const auto pairs = _mm_add_ps (_mm_add_ps (product (0), product (4)), _mm_add_ps (product (8), product (12)));
        const auto sum = _mm_add_ps (pairs, _mm_movehl_ps (pairs, pairs));
        left = _mm_cvtss_f32 (sum);
        right = _mm_cvtss_f32 (_mm_shuffle_ps (sum, sum, 1));
    }

    float readMono (const float* frames, const float* weights) noexcept
    {
        const auto quads = _mm_add_ps (_mm_mul_ps (_mm_loadu_ps (frames), _mm_load_ps (weights)),
                                       _mm_mul_ps (_mm_loadu_ps (frames + 4), _mm_load_ps (weights + 4)));
        const auto pairs = _mm_add_ps (quads, _mm_movehl_ps (quads, quads));
        return _mm_cvtss_f32 (_mm_add_ss (pairs, _mm_shuffle_ps (pairs, pairs, 1)));
    }
   #else
    void readStereo (const float* frames, const float* weights, float& left, float& right) noexcept
    {
        left = right = 0.0f;

        for (int i = 0; i < 2 * SincWeights::numTaps; i += 2)
        {
            left += frames[i] * weights[i];
            right += frames[i + 1] * weights[i + 1];
        }
    }

    float readMono (const float* frames, const float* weights) noexcept
    {
        float sum = 0.0f;

        for (int i = 0; i < SincWeights::numTaps; ++i)
            sum += frames[i] * weights[i];

        return sum;
    }
   #endif
}

void SampleVoice::prepare (double newSampleRate) noexcept
{
    sampleRate = newSampleRate;
    envelope.prepare (newSampleRate);
    stop();
}

void SampleVoice::start (const Source& source, const voices::Note& note) noexcept
{
    snapshot = source.snapshot;
    layer = source.layer;
    zone = source.zone;
    isFirst = source.isFirstOfNote;

    const auto& values = *zone->values;
    isOneShot = values.oneShot;
    loop = isOneShot ? nullptr : zone->loop.get();
    position = toPosition (zone->start) + halfPhase;
    fadeInFrames = (float) (voices::bounded (values.fadeIn, 0.0f, 1.0f) * zone->data->sampleRate);
    fadeOutFrames = (float) (juce::jmax (voices::bounded (values.fadeOut, 0.0f, 1.0f), zone->endsSoftly ? 0.0f : edgeRelease)
                              * zone->data->sampleRate);

    velocity = note.velocity;
    glide.start (note.glideFrom, (float) note.key, note.glideSeconds, sampleRate);
    weights = nullptr;

    updateSettings();
    mix = mixTarget;
    envelope.start();
    isFresh = true;
    fading = false;
    stepLeft = 0;
}

void SampleVoice::continueEnvelope (const voices::Envelope& previous, bool restart) noexcept
{
    if (restart)
    {
        envelope.start (previous.getLevel());
        return;
    }

    envelope = previous;
    updateSettings();
}

void SampleVoice::updateSettings() noexcept
{
    const auto& values = *zone->values;

    mixTarget = voices::getMix (*layer->values) * voices::StereoGain::atBalance (values.pan * 0.01f) * voices::getGain (values.gain);
    tuning = voices::bounded (values.tune, -48.0f, 48.0f) + layer->values->pitchShift - (float) values.rootNote;

    auto settings = voices::shapeEnvelope (voices::Envelope::Settings::read (*snapshot->preset), *layer->values)
                        .scaled (100.0f, values.decayPct, values.sustainPct, 100.0f);

    if (isOneShot)
        settings.sustain = 1.0f;

    if (! zone->startsSoftly)
        settings.attack = juce::jmax (settings.attack, edgeAttack);

    envelope.setSettings (settings);
}

void SampleVoice::moveTo (const voices::Note& note) noexcept
{
    breakStep();
    glide.moveTo ((float) note.key, note.glideSeconds, sampleRate);
}

void SampleVoice::release() noexcept
{
    if (isOneShot)
        return;

    breakStep();
    envelope.release();
}

void SampleVoice::fadeOut() noexcept
{
    breakStep();
    envelope.fadeOut();
    fading = true;
}

/** The envelope stands where the present step would have ended; what comes next starts from where it has got to. */
void SampleVoice::breakStep() noexcept
{
    if (stepLeft > 0)
        envelope.setLevel (envelope.getLevel() + (levelAtStepStart - envelope.getLevel()) * (float) stepLeft / (float) stepLength);

    stepLeft = 0;
}

void SampleVoice::render (float* left, float* right, int startSample, int endSample,
                          const voices::PresetControls& controls, bool hasOthers) noexcept
{
    while (startSample < endSample && isActive())
    {
        if (stepLeft == 0)
            beginStep (controls.getModulation (startSample), controls.getClock().getSamplesLeft (startSample), hasOthers);

        const auto length = juce::jmin (stepLeft, endSample - startSample);
        play (left + startSample, right + startSample, length);
        startSample += length;
        stepLeft -= length;

        if (stepLeft == 0)
        {
            gains = gainsAtStepEnd;

            if (! envelope.isActive())
                stop();
        }
    }
}

void SampleVoice::beginStep (const voices::Modulation& modulation, int numSamples, bool hasOthers) noexcept
{
    if (const auto semitones = glide.advance (numSamples) + tuning + modulation.semitones;
        weights == nullptr || ! juce::exactlyEqual (semitones, semitonesNow))
        updatePitch (semitones);

    if (std::exchange (isFresh, false))
        gains = getGains (modulation, envelope.getLevel(), position, hasOthers);

    const auto largestStep = (float) (numSamples / (smoothingSeconds * sampleRate));
    mix.left += juce::jlimit (-largestStep, largestStep, mixTarget.left - mix.left);
    mix.right += juce::jlimit (-largestStep, largestStep, mixTarget.right - mix.right);

    if (position >= toPosition (zone->start) + (juce::uint64) (fadeInFrames * 4294967296.0f))
        fadeInFrames = 0.0f; // a loop may come back here

    stepLength = stepLeft = numSamples;
    levelAtStepStart = envelope.getLevel();
    gainsAtStepEnd = getGains (modulation, envelope.advance (numSamples), position + (juce::uint64) numSamples * positionStep, hasOthers);
    gainsPerSample = { (gainsAtStepEnd.left - gains.left) / (float) numSamples, (gainsAtStepEnd.right - gains.right) / (float) numSamples };
}

void SampleVoice::updatePitch (float semitones) noexcept
{
    semitonesNow = semitones;
    const auto framesPerSample = juce::jlimit (1.0e-4, 256.0, std::exp2 (semitones / 12.0) * zone->data->sampleRate / sampleRate);
    positionStep = (juce::uint64) (framesPerSample * 4294967296.0 + 0.5);
    weights = &SincWeights::forStep (framesPerSample);
}

voices::StereoGain SampleVoice::getGains (const voices::Modulation& modulation, float level, juce::uint64 atPosition, bool hasOthers) const noexcept
{
    const auto share = ! hasOthers ? 1.0f : isFirst ? modulation.firstSource : modulation.otherSources;
    return mix * voices::StereoGain::atBalance (modulation.balance) * (level * velocity * modulation.gain * share * getEdgeGain (atPosition));
}

float SampleVoice::getEdgeGain (juce::uint64 atPosition) const noexcept
{
    auto edgeGain = 1.0f;

    if (fadeInFrames > 0.0f && atPosition < toPosition (zone->start) + (juce::uint64) (fadeInFrames * 4294967296.0f))
        edgeGain = toFrames (atPosition - toPosition (zone->start)) / fadeInFrames;

    if (fadeOutFrames > 0.0f && loop == nullptr)
    {
        // Done a control step before the end, which may come in the middle of one
        const auto silentFrom = toPosition (zone->end) - juce::jmin (toPosition (zone->end), positionStep * voices::controlStep);
        edgeGain *= atPosition < silentFrom ? juce::jmin (1.0f, toFrames (silentFrom - atPosition) / fadeOutFrames) : 0.0f;
    }

    return edgeGain;
}

void SampleVoice::play (float* left, float* right, int numSamples) noexcept
{
    while (numSamples > 0)
    {
        if (loop != nullptr)
            while (position >= toPosition (loop->getSeamEnd()))
                position -= toPosition (loop->getJump());

        const auto inSeam = loop != nullptr && position >= toPosition (juce::jmax (0, loop->getSeamStart()));
        const auto& data = inSeam ? loop->getSeam() : *zone->data;
        const auto origin = inSeam ? loop->getSeamStart() : 0;
        const auto limit = toPosition (loop == nullptr ? zone->end : inSeam ? loop->getSeamEnd() : loop->getSeamStart());

        if (position >= limit)
            return stop();

        auto length = numSamples;

        if (position + (juce::uint64) (numSamples - 1) * positionStep >= limit)
            length = (int) ((limit - position + positionStep - 1) / positionStep);

        auto at = position - (juce::uint64) ((juce::int64) origin * 4294967296);
        auto leftGain = gains.left, rightGain = gains.right;

        const auto readAll = [&] (auto&& read)
        {
            for (int i = 0; i < length; ++i)
            {
                read (i, (int) (at >> 32) - SincWeights::tapsBefore, (juce::uint32) at >> (32 - SincWeights::phaseBits));
                leftGain += gainsPerSample.left;
                rightGain += gainsPerSample.right;
                at += positionStep;
            }
        };

        if (data.numChannels == 2)
        {
            readAll ([&, frames = data.getFrame (0)] (int i, int first, juce::uint32 phase)
            {
                float leftValue, rightValue;
                readStereo (frames + 2 * (juce::int64) first, weights->getStereo (phase), leftValue, rightValue);
                left[i] += leftGain * leftValue;
                right[i] += rightGain * rightValue;
            });
        }
        else
        {
            readAll ([&, frames = data.getFrame (0)] (int i, int first, juce::uint32 phase)
            {
                const auto value = readMono (frames + first, weights->getMono (phase));
                left[i] += leftGain * value;
                right[i] += rightGain * value;
            });
        }

        gains = { leftGain, rightGain };
        position += (juce::uint64) length * positionStep;
        left += length;
        right += length;
        numSamples -= length;
    }
}

void SampleVoice::stop() noexcept
{
    snapshot = nullptr;
    layer = nullptr;
    zone = nullptr;
    loop = nullptr;
}
