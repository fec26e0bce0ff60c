#pragma once

#include <array>

#include "engine/voices/LayerSettings.h"
#include "engine/voices/Ramp.h"

/** What an OSC module, or the preset's own oscillator, is set to. */
struct OscillatorSettings
{
    enum class Waveform { sine, saw, square, triangle };

    bool enabled = true;
    Waveform waveform = Waveform::sine;
    float pulseWidth = 0.5f;        // share of the cycle that a square wave is high
    float detune = 0.0f;            // cents
    int numVoices = 1;              // in unison
    float spread = 0.0f;            // 0..1, in pitch and across the stereo field
    float startPhase = 0.0f;        // cycles
    float balance = 0.0f;           // -1..1

    template <typename Values>
    static OscillatorSettings read (const Values& values) noexcept
    {
        using voices::bounded, voices::choice;
        constexpr int numbersOfVoices[] { 1, 2, 3, 4, 8 };
        const auto width = values.get (Index::synthPulseWidth); // below 1 a share, as older projects hold it; else per cent

        return { values.get (Index::synthEnabled) > 0.5f,
                 (Waveform) choice (values.get (Index::synthWaveform), 4),
                 width >= 1.0f ? width * 0.01f : width,
                 bounded (values.get (Index::synthDetune), -100.0f, 100.0f),
                 numbersOfVoices[choice (values.get (Index::synthUnison), 5)],
                 bounded (values.get (Index::synthSpread), 0.0f, 100.0f) * 0.01f,
                 bounded (values.get (Index::synthPhase), 0.0f, 360.0f) / 360.0f,
                 bounded (values.get (Index::synthPan), -100.0f, 100.0f) * 0.01f };
    }
};

/** The tone of one oscillator in one note: up to eight detuned voices. Whatever changes, changes in the course of a
    control step, so nothing clicks. */
class Oscillator
{
public:
    static constexpr int maximumVoices = 8;

    /** What holds at the end of a control step. */
    struct Target
    {
        float cyclesPerSample = 0.01f;          // without the settings' detune
        float pulseWidth = 0.0f;                // added to the settings'
        voices::StereoGain gain;
    };

    void start (const OscillatorSettings&) noexcept;
    void startStep (const OscillatorSettings&, const Target&, int samplesInStep) noexcept;

    /** Adds to both sides, at most to the end of the step. */
    void process (float* left, float* right, int numSamples) noexcept;

private:
    struct Voice
    {
        juce::uint32 phase = 0, increment = 0, incrementChange = 0; // a cycle is 2^32
        float detuneRatio = 1.0f;
        voices::StereoGain gain;
        voices::Ramp left, right;
    };

    struct Shape
    {
        const float* table = nullptr;
        bool isSquare = false; // the difference of two saws

        bool operator== (const Shape&) const = default;
    };

    void updateUnison (const OscillatorSettings&) noexcept;
    void render (const Shape&, const Voice&, float* output, int numSamples) const noexcept;

    std::array<Voice, maximumVoices> unison;
    Shape shape, previousShape;
    voices::Ramp width, level;                  // of a square wave
    int numVoices = 0, numSounding = 0;         // a voice that was taken away sounds to the end of the step
    float spread = -1.0f;
    int position = 0, length = 1;               // samples in the step
};
