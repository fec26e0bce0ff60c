#pragma once

#include "engine/LayerArpeggiators.h"
#include "engine/synth/ModuleLfos.h"
#include "engine/synth/Oscillator.h"
#include "engine/voices/NoteAllocator.h"
#include "engine/voices/PitchGlide.h"
#include "engine/voices/PresetControls.h"

/** One note of the synthesiser with all its layers and oscillators. It keeps the structure of the preset that it began with;
    values are heard as they change. */
class SynthNote
{
public:
    static constexpr int maximumLayers = 16, maximumOscillators = 32; // what goes beyond is silent

    void prepare (double newSampleRate);

    void start (const voices::Note&, EngineSnapshot&, const LayerArpeggiators&) noexcept;
    void moveTo (const voices::Note&, bool restart) noexcept;
    void release() noexcept;
    void fadeOut() noexcept;

    /** The note goes on without this layer. */
    void releaseLayer (const LayerValues*) noexcept;

    bool playsFrom (const EngineSnapshot* structure) const noexcept     { return snapshot.get() == structure; }

    /** Below 0 when the note has ended. */
    float getLevel() const noexcept;

    /** Adds the note to a part of the block. */
    void process (juce::AudioBuffer<float>&, int startSample, int numSamples, const voices::PresetControls&, ModuleLfos&) noexcept;

private:
    struct Source
    {
        const PresetValues* values = nullptr; // null: the preset's own oscillator
        Oscillator oscillator;
        voices::StereoGain mix; // what layer, balance and switch let through
        bool isSilent = false;
    };

    struct Layer
    {
        const EngineSnapshot::Layer* layer = nullptr; // null: that of the preset's own oscillator
        voices::Envelope envelope;
        voices::Ramp level;
        voices::SweptFilter filter;
        int firstSource = 0, endOfSources = 0;
        bool isInRange = true, hasLeft = false, usesFilter = false;
    };

    template <typename Change> void changeEnvelopes (Change&&) noexcept;
    void addLayer (const EngineSnapshot::Layer*) noexcept;
    void findLayersInRange (int playedKey) noexcept;
    struct Step;
    void startStep (int samplesInStep, const voices::Modulation&, ModuleLfos&, juce::int64 number) noexcept;
    void startStep (Layer&, const Step&, ModuleLfos&) noexcept;
    void addTo (float* left, float* right, Layer&, int numSamples) noexcept;
    bool hasEnded() const noexcept;
    voices::Envelope::Settings getEnvelope (const Layer&) const noexcept;
    OscillatorSettings readSettings (const Source&) const noexcept;

    EngineSnapshot::Ptr snapshot; // null when the note has ended
    std::array<Layer, maximumLayers> layers;
    std::array<Source, maximumOscillators> sources;
    int numLayers = 0, numSources = 0;
    voices::Glide glide;
    double sampleRate = 44100.0;
    float velocity = 1.0f;
    int position = 0, length = 0; // samples in the control step
    bool isFirstStep = true;
};
