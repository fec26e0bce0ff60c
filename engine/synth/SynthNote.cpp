#include "engine/synth/SynthNote.h"

namespace
{
    constexpr float loudestTone = 0.2f; // leaves room for chords of several layers
    constexpr float shortestAttack = 0.001f;
    constexpr double smoothingSeconds = 0.005; // of settings that the user moves; LFOs are smooth already

    float toCyclesPerSample (float key, double sampleRate) noexcept
    {
        return (float) (440.0 / sampleRate) * std::exp2 ((key - 69.0f) / 12.0f);
    }

    bool hasOscillatorModule (const EngineSnapshot& snapshot) noexcept
    {
        return std::any_of (snapshot.layers.begin(), snapshot.layers.end(), [] (const auto& layer) { return ! layer.oscillators.empty(); });
    }
}

void SynthNote::prepare (double newSampleRate)
{
    sampleRate = newSampleRate;
    snapshot = nullptr;

    for (auto& layer : layers)
    {
        layer.envelope.prepare (sampleRate);
        layer.filter.prepare (sampleRate);
    }
}

void SynthNote::start (const voices::Note& note, EngineSnapshot& newSnapshot, const LayerArpeggiators& arpeggiators) noexcept
{
    snapshot = &newSnapshot;
    numLayers = numSources = 0;

    if (note.line == 0)
        addLayer (nullptr);

    for (const auto& layer : snapshot->layers)
        if (! layer.oscillators.empty() && arpeggiators.plays (layer, note.line))
            addLayer (&layer);

    for (int i = 0; i < numSources; ++i)
        sources[(size_t) i].oscillator.start (readSettings (sources[(size_t) i]));

    glide.start (note.glideFrom, (float) note.key, note.glideSeconds, sampleRate);
    velocity = note.velocity;
    findLayersInRange (note.playedKey);
    position = length = 0;
    isFirstStep = true;
}

void SynthNote::addLayer (const EngineSnapshot::Layer* structure) noexcept
{
    const auto numOscillators = structure == nullptr ? 1 : (int) structure->oscillators.size();

    if (numLayers == maximumLayers || numSources == maximumOscillators)
        return;

    auto& layer = layers[(size_t) numLayers++];
    layer.layer = structure;
    layer.hasLeft = false;
    layer.firstSource = numSources;
    layer.filter.reset();
    layer.envelope.setSettings (getEnvelope (layer));
    layer.envelope.start();

    for (int i = 0; i < numOscillators && numSources < maximumOscillators; ++i)
        sources[(size_t) numSources++].values = structure == nullptr ? nullptr : structure->oscillators[(size_t) i].get();

    layer.endOfSources = numSources;
}

void SynthNote::findLayersInRange (int playedKey) noexcept
{
    for (int i = 0; i < numLayers; ++i)
    {
        auto& layer = layers[(size_t) i];
        layer.isInRange = layer.layer == nullptr
                           || (playedKey >= layer.layer->values->keyStart.load (std::memory_order_relaxed)
                                && playedKey <= layer.layer->values->keyEnd.load (std::memory_order_relaxed));
    }
}

void SynthNote::moveTo (const voices::Note& note, bool restart) noexcept
{
    glide.moveTo ((float) note.key, note.glideSeconds, sampleRate);
    velocity = note.velocity;
    findLayersInRange (note.playedKey);

    if (restart)
        changeEnvelopes ([] (voices::Envelope& envelope) { envelope.start (envelope.getLevel()); });
}

void SynthNote::release() noexcept      { changeEnvelopes ([] (voices::Envelope& envelope) { envelope.release(); }); }
void SynthNote::fadeOut() noexcept      { changeEnvelopes ([] (voices::Envelope& envelope) { envelope.fadeOut(); }); }

void SynthNote::releaseLayer (const LayerValues* values) noexcept
{
    if (snapshot == nullptr)
        return;

    for (int i = 0; i < numLayers; ++i)
        if (auto& layer = layers[(size_t) i]; layer.layer != nullptr && layer.layer->values.get() == values)
            layer.hasLeft = true;
}

/** The change acts at this very sample, though the levels are computed to the end of the step. */
template <typename Change>
void SynthNote::changeEnvelopes (Change&& change) noexcept
{
    for (int i = 0; i < numLayers; ++i)
    {
        auto& layer = layers[(size_t) i];

        if (position < length)
            layer.envelope.cutStep (layer.level.at (position));

        change (layer.envelope);

        if (position < length)
        {
            const auto from = layer.envelope.getLevel();
            layer.level.set (from, layer.envelope.advance (length - position), position, length);
        }
    }
}

float SynthNote::getLevel() const noexcept
{
    if (snapshot == nullptr)
        return -1.0f;

    float highest = 0.0f;

    for (int i = 0; i < numLayers; ++i)
        highest = juce::jmax (highest, layers[(size_t) i].envelope.getLevel());

    return highest * velocity;
}

bool SynthNote::hasEnded() const noexcept
{
    return std::none_of (layers.begin(), layers.begin() + numLayers, [] (const Layer& layer) { return layer.envelope.isActive(); });
}

OscillatorSettings SynthNote::readSettings (const Source& source) const noexcept
{
    return source.values != nullptr ? OscillatorSettings::read (*source.values) : OscillatorSettings::read (*snapshot->preset);
}

voices::Envelope::Settings SynthNote::getEnvelope (const Layer& layer) const noexcept
{
    auto settings = voices::Envelope::Settings::read (*snapshot->preset);

    if (layer.layer != nullptr)
        settings = voices::shapeEnvelope (settings, *layer.layer->values);

    settings.attack = juce::jmax (shortestAttack, settings.attack);
    return settings;
}

void SynthNote::process (juce::AudioBuffer<float>& buffer, int startSample, int numSamples,
                         const voices::PresetControls& controls, ModuleLfos& lfos) noexcept
{
    const auto& clock = controls.getClock();
    const auto end = startSample + numSamples;

    for (int start = startSample; start < end && snapshot != nullptr;)
    {
        if (position == length)
        {
            if (hasEnded())
            {
                snapshot = nullptr;
                return;
            }

            startStep (clock.getSamplesLeft (start), controls.getModulation (start), lfos, clock.getStep (start));
        }

        const auto count = juce::jmin (length - position, end - start);

        for (int i = 0; i < numLayers; ++i)
            addTo (buffer.getWritePointer (0, start), buffer.getWritePointer (1, start), layers[(size_t) i], count);

        position += count;
        start += count;
    }
}

void SynthNote::addTo (float* left, float* right, Layer& layer, int numSamples) noexcept
{
    float layerLeft[voices::controlStep] {}, layerRight[voices::controlStep] {};

    for (int i = layer.firstSource; i < layer.endOfSources; ++i)
        if (! sources[(size_t) i].isSilent)
            sources[(size_t) i].oscillator.process (layerLeft, layerRight, numSamples);

    if (layer.usesFilter)
        layer.filter.process (layerLeft, layerRight, numSamples);

    for (int i = 0; i < numSamples; ++i)
    {
        const auto level = layer.level.at (position + i);
        left[i] += layerLeft[i] * level;
        right[i] += layerRight[i] * level;
    }
}

/** What all layers of the note need to know for a control step. */
struct SynthNote::Step
{
    bool isOnlySource (int first, int last) const noexcept
    {
        return std::count_if (settings.begin() + first, settings.begin() + last, [] (const auto& s) { return s.enabled; }) < 2;
    }

    int findFirstSource (int first, int last) const noexcept
    {
        return (int) (std::find_if (settings.begin() + first, settings.begin() + last,
                                    [] (const auto& s) { return s.enabled; })
                      - settings.begin());
    }

    juce::int64 number;
    int length;                 // samples
    float key, smoothing;       // share of the way that a setting's smoothed value goes
    const voices::Modulation& modulation;
    std::array<OscillatorSettings, maximumOscillators> settings; // of sources; enabled only if the note is to be heard there
};

void SynthNote::startStep (int samplesInStep, const voices::Modulation& modulation, ModuleLfos& lfos, juce::int64 number) noexcept
{
    Step step { number, samplesInStep, glide.advance (samplesInStep) + modulation.semitones,
                (float) (1.0 - std::exp (-samplesInStep / (smoothingSeconds * sampleRate))), modulation, {} };

    const auto ownOscillatorSounds = snapshot->preset->isOn (Index::synthEnabled) || ! hasOscillatorModule (*snapshot);

    for (int i = 0; i < numLayers; ++i)
    {
        const auto& layer = layers[(size_t) i];

        for (int s = layer.firstSource; s < layer.endOfSources; ++s)
        {
            auto& settings = step.settings[(size_t) s];
            settings = readSettings (sources[(size_t) s]);
            settings.enabled = layer.isInRange && ! layer.hasLeft && (layer.layer != nullptr ? settings.enabled : ownOscillatorSounds);
        }
    }

    for (int i = 0; i < numLayers; ++i)
        startStep (layers[(size_t) i], step, lfos);

    isFirstStep = false;
    position = 0;
    length = samplesInStep;
}

void SynthNote::startStep (Layer& layer, const Step& step, ModuleLfos& lfos) noexcept
{
    const auto level = layer.envelope.getLevel();
    layer.envelope.setSettings (getEnvelope (layer));
    layer.level.set (level, layer.envelope.advance (step.length), 0, step.length);

    voices::Modulation modulation;
    voices::StereoGain mix;
    auto key = step.key;

    if (layer.layer != nullptr)
    {
        const auto& values = *layer.layer->values;
        modulation = lfos.getModulation (*layer.layer, step.number);
        mix = voices::getMix (values);
        key += modulation.semitones + voices::bounded (values.pitchShift.load (std::memory_order_relaxed), 0.0f, 1.0f);
    }

    layer.usesFilter = layer.filter.isNeeded (modulation);

    if (layer.usesFilter)
        layer.filter.startStep (voices::SweptFilter::Range::read (*snapshot->preset), modulation, step.length);

    if (layer.usesFilter && isFirstStep)
        layer.filter.skipFadeIn();

    const auto first = layer.firstSource, end = layer.endOfSources;
    const auto gain = step.modulation.gain * modulation.gain;
    const auto balance = voices::StereoGain::atBalance (step.modulation.balance + modulation.balance);

    for (int s = first; s < end; ++s)
    {
        auto& source = sources[(size_t) s];
        const auto& settings = step.settings[(size_t) s];
        const auto wanted = mix * voices::StereoGain::atBalance (settings.balance) * (settings.enabled ? loudestTone * velocity : 0.0f);

        if (isFirstStep)
            source.mix = wanted; // to the last bit, whatever the note before had

        source.mix.left += (wanted.left - source.mix.left) * step.smoothing;
        source.mix.right += (wanted.right - source.mix.right) * step.smoothing;

        const auto wasSilent = std::exchange (source.isSilent, ! settings.enabled && source.mix.left + source.mix.right < 1.0e-5f);

        if (source.isSilent && wasSilent && ! isFirstStep)
            continue;

        auto sourceGain = source.isSilent ? 0.0f : gain;

        if (! step.isOnlySource (0, numSources))
            sourceGain *= s == step.findFirstSource (0, numSources) ? step.modulation.firstSource : step.modulation.otherSources;

        if (! step.isOnlySource (first, end))
            sourceGain *= s == step.findFirstSource (first, end) ? modulation.firstSource : modulation.otherSources;

        source.oscillator.startStep (settings, { toCyclesPerSample (key, sampleRate), step.modulation.pulseWidth + modulation.pulseWidth,
                                                 source.mix * balance * sourceGain }, step.length);
    }
}
