#pragma once

#include "model/instrument/PresetValues.h"

/** The effect settings of a preset at one moment. By default everything is off. */
struct EffectParams
{
    EffectParams() = default;
    explicit EffectParams (const PresetValues&) noexcept;

    bool driveOn = false;
    float drive = 0.0f; // dB
    FilterParameters filter;
    ChorusParameters chorus;
    PhaserParameters phaser;
    DelayParameters delay;
    ReverbParameters reverb;
    ConvolutionReverbParameters convReverb;
    EqualizerParameters equalizer;
    DistortionParameters distortion;
    float gain = 0.0f; // dB
    bool limiterOn = false;
    CompressorParameters compressor;
    FlangerParameters flanger;
    TremoloParameters tremolo;
    AutoPanParameters autoPan;
};
