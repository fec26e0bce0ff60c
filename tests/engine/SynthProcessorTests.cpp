#include "engine/synth/SynthProcessor.h"

#include <juce_dsp/juce_dsp.h>

namespace
{
    /** Plays a preset built in code, without the engine host. */
    struct SynthPlayer
    {
        explicit SynthPlayer (double sampleRateToUse = 48000.0, int blockSizeToUse = 512) : sampleRate (sampleRateToUse), blockSize (blockSizeToUse)
        {
            snapshot->preset = new PresetValues();
            snapshot->preset->set (Index::attack, 0.0f);
            synth.prepare (sampleRate, blockSize);
            controls.prepare (sampleRate, blockSize);
        }

        PresetValues& addOscillator (EngineSnapshot::Layer& layer, float waveform)
        {
            layer.oscillators.push_back (new PresetValues());
            auto& values = *layer.oscillators.back();
            values.set (Index::synthEnabled, 1.0f);
            values.set (Index::synthWaveform, waveform);
            return values;
        }

        EngineSnapshot::Layer& addLayer()
        {
            snapshot->layers.emplace_back().values = new LayerValues();
            return snapshot->layers.back();
        }

        /** Plays on; events at these samples counted from here. */
        std::vector<float> play (int numSamples, const juce::MidiBuffer& events = {}, int channel = 0)
        {
            std::vector<float> output;

            for (int start = 0; start < numSamples; start += blockSize)
            {
                const auto length = juce::jmin (blockSize, numSamples - start);
                juce::AudioBuffer<float> buffer (2, length);
                juce::MidiBuffer midi;
                buffer.clear();
                midi.addEvents (events, start, length, -start);

                controls.process (*snapshot->preset, midi, length);
                synth.playLayerArpeggiators (*snapshot, midi, length);
                synth.processBlock (buffer, midi, snapshot.get(), controls);
                controls.applyFilter (*snapshot->preset, buffer, length);
                output.insert (output.end(), buffer.getReadPointer (channel), buffer.getReadPointer (channel) + length);
            }

            return output;
        }

        double sampleRate;
        int blockSize;
        EngineSnapshot::Ptr snapshot { new EngineSnapshot() };
        voices::PresetControls controls;
        SynthProcessor synth;
    };

    juce::MidiBuffer press (std::initializer_list<int> keys, int position = 0, int channel = 1)
    {
        juce::MidiBuffer events;

        for (const auto key : keys)
            events.addEvent (juce::MidiMessage::noteOn (channel, key, 1.0f), position);

        return events;
    }

    /** Power of each frequency, with a window whose side lobes lie 150 dB down. */
    std::vector<double> getSpectrum (const std::vector<float>& samples, int order)
    {
        const auto size = 1 << order;
        std::vector<float> bins ((size_t) size * 2);
        juce::dsp::WindowingFunction<float> window ((size_t) size, juce::dsp::WindowingFunction<float>::kaiser, false, 16.0f);
        std::copy_n (samples.end() - size, size, bins.begin());
        window.multiplyWithWindowingTable (bins.data(), (size_t) size);
        juce::dsp::FFT (order).performRealOnlyForwardTransform (bins.data());

        std::vector<double> powers;

        for (size_t i = 0; i <= (size_t) size / 2; ++i)
            powers.push_back (std::norm (std::complex<double> (bins[2 * i], bins[2 * i + 1])));

        return powers;
    }
}

class SynthProcessorTests final : public juce::UnitTest
{
public:
    SynthProcessorTests() : UnitTest ("Synthesiser", "engine") {}

    void runTest() override
    {
        testPitch();
        testAliasing();
    }

private:
    /** By the centre of the strongest peak of the spectrum. */
    static double measureFrequency (const std::vector<float>& samples, double sampleRate)
    {
        constexpr int order = 16;
        const auto powers = getSpectrum (samples, order);
        const auto peak = (int) (std::max_element (powers.begin(), powers.end()) - powers.begin());
        const auto at = [&] (int bin) { return 0.5 * std::log (powers[(size_t) bin]); };
        const auto offset = 0.5 * (at (peak - 1) - at (peak + 1)) / (at (peak - 1) - 2.0 * at (peak) + at (peak + 1));
        return (peak + offset) * sampleRate / (1 << order);
    }

    void testPitch()
    {
        beginTest ("every setting of pitch sounds within half a cent");

        struct Case { const char* what; double sampleRate; int key; float detune, pitchShift, bendRange; int wheel; double wanted; };

        for (const auto& c : { Case { "concert pitch", 44100.0, 69, 0.0f, 0.0f, 2.0f, 8192, 440.0 },
                               Case { "other rate", 96000.0, 69, 0.0f, 0.0f, 2.0f, 8192, 440.0 },
                               Case { "low key", 48000.0, 33, 0.0f, 0.0f, 2.0f, 8192, 55.0 },
                               Case { "detuned", 48000.0, 69, -100.0f, 0.0f, 2.0f, 8192, 440.0 * std::exp2 (-1.0 / 12.0) },
                               Case { "layer shifted", 48000.0, 69, 0.0f, 1.0f, 2.0f, 8192, 440.0 * std::exp2 (1.0 / 12.0) },
                               Case { "wheel up", 48000.0, 69, 0.0f, 0.0f, 12.0f, 16383, 880.0 },
                               Case { "wheel down", 48000.0, 69, 0.0f, 0.0f, 2.0f, 0, 440.0 * std::exp2 (-2.0 / 12.0) } })
        {
            SynthPlayer player (c.sampleRate);
            auto& layer = player.addLayer();
            layer.values->pitchShift = c.pitchShift;
            player.addOscillator (layer, 0.0f).set (Index::synthDetune, c.detune);
            player.snapshot->preset->set (Index::pitchBendRange, c.bendRange);

            auto events = press ({ c.key });
            events.addEvent (juce::MidiMessage::pitchWheel (1, c.wheel), 0);
            const auto measured = measureFrequency (player.play (80000, events), c.sampleRate);
            expectWithinAbsoluteError (1200.0 * std::log2 (measured / c.wanted), 0.0, 0.5, c.what);
        }
    }

    void testAliasing()
    {
        beginTest ("next to the harmonics of a saw there is nothing to hear");

        for (const auto key : { 37, 60, 73, 85, 97, 109 })
        {
            SynthPlayer player;
            player.addOscillator (player.addLayer(), 1.0f);
            const auto powers = getSpectrum (player.play (80000, press ({ key })), 16);
            const auto binsPerHarmonic = 440.0 * std::exp2 ((key - 69) / 12.0) / 48000.0 * 65536.0;
            double tone = 0.0, rest = 0.0;

            for (size_t bin = 8; bin < powers.size(); ++bin)
            {
                const auto distance = std::abs ((double) bin - binsPerHarmonic * std::round ((double) bin / binsPerHarmonic));
                (distance < 8.0 ? tone : rest) += powers[bin];
            }

            const auto decibels = 10.0 * std::log10 (rest / tone);
            expectLessThan (decibels, -70.0, juce::String (key));
        }
    }
};

static SynthProcessorTests synthProcessorTests;
