#pragma once

#include "engine/voices/ControlSteps.h"
#include "engine/voices/SweptFilter.h"
#include "model/instrument/PresetValues.h"

namespace voices
{
    /** What acts on all notes of an instrument alike: the preset's LFO and the pitch wheel. The engine host has one,
        moves it on once a block and then hands it to both generators. */
    class PresetControls
    {
    public:
        /** Message thread. Blocks must not be longer than this. */
        void prepare (double newSampleRate, int maximumBlockSize);

        /** Audio thread, before the generators. Reads pitch wheel and "reset controllers". */
        void process (const PresetValues&, const juce::MidiBuffer&, int numSamples) noexcept;

        /** The modulation at the end of the control step in which this sample of the block lies. */
        const Modulation& getModulation (int sample) const noexcept     { return modulations[clock.getStep (sample)]; }

        const ControlClock& getClock() const noexcept                   { return clock; }

        /** Audio thread, once a block, after the generators and before the effects: the filter that the preset's LFO may move. */
        void applyFilter (const PresetValues&, juce::AudioBuffer<float>&, int numSamples) noexcept;

        /** Audio thread, while nothing sounds: the LFO, which runs freely, begins anew, and so does the clock. */
        void restart() noexcept;

        /** Audio thread: lets go of the wheel. */
        void reset() noexcept;

    private:
        void computeStep (const PresetValues&, Modulation&) noexcept;

        ControlClock clock;
        StepValues<Modulation> modulations;
        Lfo lfo;
        SweptFilter filter;
        double sampleRate = 44100.0;
        float wheel = 0.0f, smoothWheel = 0.0f; // -1..1
        int lastBlock = 0; // samples
        bool isFresh = true; // nothing has been played yet
    };
}
