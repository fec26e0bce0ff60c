#pragma once

#include "dsp/EffectsProcessor.h"
#include "engine/SamplerProcessor.h"
#include "engine/SnapshotPublisher.h"
#include "engine/voices/PresetControls.h"
#include "model/InstrumentParameters.h"

/** Plays an instrument: sampler, synthesiser or both, then the effects, the output gain and the meters. */
class AudioModuleManager final : private InstrumentParameters::Listener
{
public:
    enum ModuleType : juce::int32 { samplerModule, synthModule, hybridModule, effectsModule };

    AudioModuleManager (juce::ValueTree instrument, juce::MidiKeyboardState&);

    /** Leave the audio callback first. */
    ~AudioModuleManager() override;

    /** No block may run meanwhile. */
    void prepare (double sampleRate, int blockSize);
    void audioDeviceAboutToStart (juce::AudioIODevice*);
    void audioDeviceStopped() {}

    /** Audio thread. The MIDI buffer stays as it is, others read it afterwards. */
    void processAudioWithMidi (float* const* channels, int numChannels, int numSamples, juce::MidiBuffer&);

    /** Any thread. The gains are limited to 0..1; the module type stays as it is. */
    void setHybridMode (bool enabled, float synthGain, float samplerGain);

    /** Message thread: sampler, synthesiser or both, as the selected preset wants it. Happens by itself when another
        preset is selected; without a preset nothing changes. */
    void chooseModuleType();

    InstrumentParameters instrumentParameters;
    SnapshotPublisher snapshots { instrumentParameters };
    SamplerProcessor samplerProcessor { instrumentParameters, snapshots };
    EffectsProcessor effectsProcessor;

    std::atomic<juce::int32> moduleType { samplerModule };              // read once a block
    std::atomic<float> outputLevelLeft { -60.0f }, outputLevelRight { -60.0f }; // dB, -60 to 12
};
