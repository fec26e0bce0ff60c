#include "bench/Bench.h"
#include "engine/synth/SynthProcessor.h"

namespace
{
    /** How many band-limited saws one core renders in real time, each with a pitch and a place of its own. */
    double countOscillators()
    {
        constexpr int numNotes = 32, numModules = 16, voicesOfModule = 8, blockSize = 512;
        constexpr double sampleRate = 48000.0;

        const EngineSnapshot::Ptr snapshot (new EngineSnapshot());
        snapshot->preset = new PresetValues();
        auto& layer = snapshot->layers.emplace_back();
        layer.values = new LayerValues();

        for (int i = 0; i < numModules; ++i)
        {
            auto& values = *layer.oscillators.emplace_back (new PresetValues());
            values.set (Index::synthEnabled, 1.0f);
            values.set (Index::synthWaveform, 1.0f);
            values.set (Index::synthUnison, 4.0f);
            values.set (Index::synthSpread, 60.0f);
        }

        LayerArpeggiators arpeggiators;
        SynthProcessor synth { arpeggiators };
        voices::PresetControls controls;
        juce::AudioBuffer<float> buffer (2, blockSize);
        juce::MidiBuffer midi;
        synth.prepare (sampleRate, blockSize);
        controls.prepare (sampleRate, blockSize);

        for (int i = 0; i < numNotes; ++i)
            midi.addEvent (juce::MidiMessage::noteOn (1, 36 + 2 * i, 1.0f), 0);

        const auto percent = Benchmark::percentOfCore (sampleRate, blockSize, 100, [&]
        {
            buffer.clear();
            controls.process (*snapshot->preset, midi, blockSize);
            synth.processBlock (buffer, midi, snapshot.get(), controls);
            midi.clear();
        });

        return numNotes * numModules * voicesOfModule * 100.0 / percent;
    }

    Benchmark oscillators { "engine/synth-oscillators", "oscillators in real time", countOscillators };
}
