/*
 * Checks the synthesiser by rendering presets built in memory and measuring the samples that come
 * out. SynthPlayer holds one snapshot together with the controls, arpeggiators and synth that read
 * it; a test fills the snapshot, plays MIDI through it, and may change the snapshot before playing
 * on. Sound and LFO positions carry over from one call of play to the next, so the order of calls
 * within a test matters. Small helpers reduce the samples to a peak, a steepest step or a
 * spectrum, which the tests compare with calculated values or with a second rendering.
 */
#include "engine/synth/SynthProcessor.h"

#include <juce_dsp/juce_dsp.h>

namespace
{
    /** Plays a preset built in code, without the engine host. */
    struct SynthPlayer
    {
        // Prepares the three processors with one rate and one block size. That size is the longest
        // block play hands them, so both values have to stay as they are for the player's life.
        explicit SynthPlayer (double sampleRateToUse = 48000.0, int blockSizeToUse = 512)
            : sampleRate (sampleRateToUse), blockSize (blockSizeToUse)
        {
            snapshot->layers.reserve (8); // tests keep references to them
            snapshot->preset = new PresetValues();
            snapshot->preset->set (Index::attack, 0.0f);
            arpeggiators.prepare (sampleRate, blockSize);
            synth.prepare (sampleRate, blockSize);
            controls.prepare (sampleRate, blockSize);
        }

        // Adds a switched-on oscillator module. The list holds pointers, so the returned reference
        // stays good when more oscillators are added to the layer.
        PresetValues& addOscillator (EngineSnapshot::Layer& layer, float waveform)
        {
            layer.oscillators.push_back (new PresetValues());
            auto& values = *layer.oscillators.back();
            values.set (Index::synthEnabled, 1.0f);
            values.set (Index::synthWaveform, waveform);
            return values;
        }

        // Layers are stored by value in the space reserved by the constructor. A ninth layer would
        // move them and leave earlier references dangling.
        EngineSnapshot::Layer& addLayer()
        {
            snapshot->layers.emplace_back().values = new LayerValues();
            return snapshot->layers.back();
        }

        /** Plays on; events at these samples counted from here. */
        std::vector<float> play (int numSamples, const juce::MidiBuffer& events = {}, int channel = 0)
        {
            // Keeps one channel; the other is rendered too but dropped, so comparing channels
            // takes two calls or two players.
            std::vector<float> output;

            for (int start = 0; start < numSamples; start += blockSize)
            {
                // The last block is shorter when numSamples is no multiple of blockSize: 1111
                // samples in blocks of 512 become 512, 512 and 87.
                const auto length = juce::jmin (blockSize, numSamples - start);
                juce::AudioBuffer<float> buffer (2, length);
                juce::MidiBuffer midi;
                buffer.clear();
                // Copies the events of this block and moves them to block time. With blocks of
                // 333, an event at 5001 falls in the block from 4995 and gets position 6. Events
                // at or after numSamples are not played.
                midi.addEvents (events, start, length, -start);

                // The MIDI buffer passes through controls and arpeggiators before the synth reads
                // it, and the preset's filter works on the finished mix, so these four calls have
                // to keep their order.
                controls.process (*snapshot->preset, midi, length);
                arpeggiators.process (snapshot.get(), midi, length);
                synth.processBlock (buffer, midi, snapshot.get(), controls);
                controls.applyFilter (*snapshot->preset, buffer, length);
                output.insert (output.end(), buffer.getReadPointer (channel), buffer.getReadPointer (channel) + length);
            }

            return output;
        }

        /** Plays a while, and keeps what came. */
        void append (const juce::MidiBuffer& events)
        {
            // Joins the new samples directly to the old ones, so a jump at the seam between two
            // calls counts as a step in sound as well.
            const auto more = play (1111, events);
            sound.insert (sound.end(), more.begin(), more.end());
        }

        std::vector<float> sound;
        double sampleRate;
        int blockSize;
        EngineSnapshot::Ptr snapshot { new EngineSnapshot() };
        voices::PresetControls controls;
        LayerArpeggiators arpeggiators;
        // Has to be declared after arpeggiators, which its constructor takes: members are built in
        // order of declaration and destroyed in reverse.
        SynthProcessor synth { arpeggiators };
    };

    // The keys go down together at full velocity. The position counts from the start of the play
    // call that gets the buffer.
    juce::MidiBuffer press (std::initializer_list<int> keys, int position = 0)
    {
        juce::MidiBuffer events;

        for (const auto key : keys)
            events.addEvent (juce::MidiMessage::noteOn (1, key, 1.0f), position);

        return events;
    }

    juce::MidiBuffer release (int key)
    {
        juce::MidiBuffer events;
        events.addEvent (juce::MidiMessage::noteOff (1, key), 0);
        return events;
    }

    // The larger of the highest sample and the negated lowest: samples between -0.3 and 0.2 give
    // 0.3.
    float getPeak (const std::vector<float>& samples)
    {
        const auto range = juce::FloatVectorOperations::findMinAndMax (samples.data(), (int) samples.size());
        return juce::jmax (-range.getStart(), range.getEnd());
    }

    // A click shows up as a difference between neighbouring samples that is larger than the wave
    // itself makes. Fewer than two samples give 0.
    float getSteepestStep (const std::vector<float>& samples)
    {
        float steepest = 0.0f;

        for (size_t i = 1; i < samples.size(); ++i)
            steepest = juce::jmax (steepest, std::abs (samples[i] - samples[i - 1]));

        return steepest;
    }

    /** Power of each frequency, with a window whose side lobes lie 150 dB down. */
    std::vector<double> getSpectrum (const std::vector<float>& samples, int order)
    {
        // The real-only transform works in place and needs room for twice as many floats as it has
        // input samples. The window isn't normalised, so powers mean something only relative to
        // others of the same order.
        const auto size = 1 << order;
        std::vector<float> bins ((size_t) size * 2);
        juce::dsp::WindowingFunction<float> window ((size_t) size, juce::dsp::WindowingFunction<float>::kaiser, false, 16.0f);
        // Takes the end of the sound, which leaves out the start of the note: of 80000 samples at
        // order 16, the first 14464 are skipped. The input must hold at least 2^order samples.
        std::copy_n (samples.end() - size, size, bins.begin());
        window.multiplyWithWindowingTable (bins.data(), (size_t) size);
        juce::dsp::FFT (order).performRealOnlyForwardTransform (bins.data());

        std::vector<double> powers;

        // Real and imaginary parts lie side by side, and a real signal has size / 2 + 1 distinct
        // bins, from 0 Hz up to and including half the sample rate.
        for (size_t i = 0; i <= (size_t) size / 2; ++i)
            powers.push_back (std::norm (std::complex<double> (bins[2 * i], bins[2 * i + 1])));

        return powers;
    }
}

// The tests build their own players, so no sound or setting passes from one to another and they
// can run in any order.
class SynthProcessorTests final : public juce::UnitTest
{
public:
    SynthProcessorTests() : UnitTest ("Synthesiser", "engine") {}

    void runTest() override
    {
        testPitch();
        testAliasing();
        testWaveformsTogether();
        testBlockSizes();
        testSmoothness();
        testScales();
        testLayers();
        testModulation();
        testClosedFilter();
    }

private:
    /** By the centre of the strongest peak of the spectrum. */
    static double measureFrequency (const std::vector<float>& samples, double sampleRate)
    {
        // At 48 kHz a bin is 0.73 Hz wide, while half a cent at 440 Hz is 0.13 Hz, so the
        // strongest bin alone would be too coarse.
        constexpr int order = 16;
        const auto powers = getSpectrum (samples, order);
        const auto peak = (int) (std::max_element (powers.begin(), powers.end()) - powers.begin());
        const auto at = [&] (int bin) { return 0.5 * std::log (powers[(size_t) bin]); };
        // Lays a parabola through the log magnitudes of the peak and its two neighbours and takes
        // its top, as a fraction of a bin. A stronger right neighbour gives a positive offset. The
        // peak must have a bin on either side.
        const auto offset = 0.5 * (at (peak - 1) - at (peak + 1)) / (at (peak - 1) - 2.0 * at (peak) + at (peak + 1));
        return (peak + offset) * sampleRate / (1 << order);
    }

    void testPitch()
    {
        beginTest ("every setting of pitch sounds within half a cent");

        // Detune counts in cents, pitchShift and bendRange in semitones. The wheel runs from 0 to
        // 16383 with its centre at 8192, so full up lies one step short of a symmetric range; with
        // 12 semitones that is at most 0.15 cents, well within the tolerance.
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
            // Added at the same position as the note, so it comes after it: the wheel has to bend
            // a note that already sounds. The spectrum looks at a later stretch, when the bend is
            // done.
            events.addEvent (juce::MidiMessage::pitchWheel (1, c.wheel), 0);
            const auto measured = measureFrequency (player.play (80000, events), c.sampleRate);
            // The logarithm turns the ratio into cents, so the tolerance is equally strict for low
            // and high keys.
            expectWithinAbsoluteError (1200.0 * std::log2 (measured / c.wanted), 0.0, 0.5, c.what);
        }
    }

    void testAliasing()
    {
        beginTest ("next to the harmonics of a saw there is nothing to hear");

        for (const auto key : { 28, 37, 60, 73, 85, 97, 109 })
        {
            SynthPlayer player;
            player.addOscillator (player.addLayer(), 1.0f);
            const auto powers = getSpectrum (player.play (80000, press ({ key })), 16);
            // The fundamental's place in bins, not rounded: 56.3 for key 28, 600.7 for 440 Hz.
            // Even the lowest key leaves about 40 bins between the stretches counted as tone.
            const auto binsPerHarmonic = 440.0 * std::exp2 ((key - 69) / 12.0) / 48000.0 * 65536.0;
            double tone = 0.0, rest = 0.0;

            // The lowest bins are left out because they are near multiple zero of the fundamental,
            // and a constant offset would count as tone.
            for (size_t bin = 8; bin < powers.size(); ++bin)
            {
                // Distance to the nearest harmonic. Partials above 24 kHz fold back to places
                // between the harmonics: for key 109 the sixth, at 26609 Hz, would land at 21391
                // Hz, far from the fifth at 22175 Hz, and so count as rest.
                const auto distance = std::abs ((double) bin - binsPerHarmonic * std::round ((double) bin / binsPerHarmonic));
                (distance < 8.0 ? tone : rest) += powers[bin];
            }

            const auto decibels = 10.0 * std::log10 (rest / tone);
            expectLessThan (decibels, -75.0, juce::String (key));
        }
    }

    void testWaveformsTogether()
    {
        beginTest ("two oscillators make a fuller note than one, whatever their waveforms");

        // Amplitude of the fundamental. Key 48 sounds at 130.8 Hz, near bin 89, and its second
        // harmonic near bin 179 is outside the range searched, so a strong overtone can't be taken
        // for it.
        const auto getFundamental = [] (std::initializer_list<int> waveforms)
        {
            SynthPlayer player;
            auto& layer = player.addLayer();

            for (const auto waveform : waveforms)
                player.addOscillator (layer, (float) waveform);

            const auto powers = getSpectrum (player.play (40000, press ({ 48 })), 15);
            return std::sqrt (*std::max_element (powers.begin(), powers.begin() + 130)); // up to 190 Hz
        };

        for (int first = 0; first < 4; ++first)
        {
            for (int second = first; second < 4; ++second)
            {
                // Amplitudes add up fully only when the fundamentals are in phase. Two equal ones
                // a quarter wave apart would reach 0.71 of the sum, opposite ones would cancel.
                const auto sum = getFundamental ({ first }) + getFundamental ({ second });
                expectWithinAbsoluteError (getFundamental ({ first, second }) / sum, 1.0, 0.01,
                                           juce::String (first) + " and " + juce::String (second));
            }
        }
    }

    void testBlockSizes()
    {
        beginTest ("blocks of every size give the same sound to the last bit");

        std::vector<float> first;

        // The first size gives the reference for the others. Event 5001 falls at 9, 6 and 393
        // within its block for the three sizes, so anything tied to block starts would show as a
        // difference.
        for (const auto blockSize : { 64, 333, 512 })
        {
            SynthPlayer player (48000.0, blockSize);
            auto& layer = player.addLayer();
            player.addOscillator (layer, 2.0f).set (Index::synthUnison, 3.0f);
            player.addOscillator (player.addLayer(), 1.0f);
            player.snapshot->preset->set (Index::glideTime, 0.05f);

            for (const auto routing : { 1.0f, 3.0f, 5.0f })
            {
                auto& lfo = *layer.lfos.emplace_back (new PresetValues());
                lfo.set (Index::lfoRouting, routing);
                lfo.set (Index::lfoDepth, 60.0f);
                lfo.set (Index::lfoRate, 7.0f);
            }

            // Belongs to the second layer, while the LFOs above belong to the first, so both kinds
            // of module run at once.
            auto& arpeggiator = *player.snapshot->layers.back().arpeggiators.emplace_back (new PresetValues());
            arpeggiator.arpEnabled = true;
            arpeggiator.set (Index::arpSpeed, 20.0f);

            auto events = press ({ 60, 67 }, 37);
            events.addEvent (juce::MidiMessage::noteOff (1, 60), 5001);
            events.addEvent (juce::MidiMessage::pitchWheel (1, 12000), 7003);
            events.addEvent (juce::MidiMessage::noteOn (1, 72, 0.5f), 9999);
            const auto sound = player.play (20000, events);

            if (first.empty())
                first = sound;

            // Without this, renderings that are all silent would count as equal.
            expect (getPeak (sound) > 0.1f);
            expect (sound == first, juce::String (blockSize));
            // The keys go down at sample 37, which is still zero; the first sound comes one sample
            // later, whatever the block size.
            expectEquals ((int) (std::find_if (sound.begin(), sound.end(), [] (float sample) { return sample != 0.0f; })
                                 - sound.begin()),
                          38);
        }
    }

    void testSmoothness()
    {
        beginTest ("sines stay smooth whatever happens to them");

        // numSounding scales the allowed step, since the steps of waves that sound together can
        // add up.
        struct Case { const char* what; int numSounding; std::function<void (SynthPlayer&)> play; };

        const auto tremolo = [] (SynthPlayer& p)
        {
            for (const auto& [parameter, value] : { std::pair (Index::lfoType, 2.0f), std::pair (Index::lfoRouting, 4.0f),
                                                    std::pair (Index::lfoDepth, 100.0f), std::pair (Index::lfoRate, 20.0f) })
                p.snapshot->preset->set (parameter, value);
        };

        juce::MidiBuffer silenceTwice;
        silenceTwice.addEvent (juce::MidiMessage::allSoundOff (1), 22);
        silenceTwice.addEvent (juce::MidiMessage::allSoundOff (1), 236); // in the control step that ends the note

        // The return type is spelled out because a deduced one would drop the reference, and set
        // would then change a copy.
        const auto oscillatorOf = [] (SynthPlayer& player) -> PresetValues& { return *player.snapshot->layers[0].oscillators[0]; };

        for (const auto& c : { Case { "stolen note", 2, [] (SynthPlayer& p) { p.snapshot->preset->set (Index::numVoices, 1.0f); p.append (press ({ 69 })); } },
                               Case { "shortest release", 1, [] (SynthPlayer& p) { p.snapshot->preset->set (Index::release, 0.0f); p.append (release (69)); } },
                               Case { "all sound off", 1, [] (SynthPlayer& p) { p.synth.silence(); } },
                               Case { "all sound off once more just before the end", 1, [=] (SynthPlayer& p) { p.append (silenceTwice); } },
                               Case { "layer gain", 1, [] (SynthPlayer& p) { p.snapshot->layers[0].values->gain = -60.0f; } },
                               Case { "layer pan", 1, [] (SynthPlayer& p) { p.snapshot->layers[0].values->pan = 100.0f; } },
                               Case { "oscillator off", 2, [=] (SynthPlayer& p) { oscillatorOf (p).set (Index::synthEnabled, 0.0f); } },
                               Case { "unison", 3, [=] (SynthPlayer& p) { oscillatorOf (p).set (Index::synthUnison, 4.0f); } },
                               Case { "square tremolo", 1, tremolo },
                               Case { "mono, same pitch again", 1, [] (SynthPlayer& p) { p.snapshot->preset->set (Index::synthMode, 0.0f); p.append (press ({ 69 })); } } })
        {
            // A wave of 440 Hz lasts 109 samples, so six starts 18 samples apart make the change
            // at sample 1111 meet the wave at points spread over a whole cycle.
            for (int place = 0; place < 6; ++place) // of the wave
            {
                SynthPlayer player;
                player.addOscillator (player.addLayer(), 0.0f);
                player.append (press ({ 69 }, 18 * place));
                // Measured before the change, on the undisturbed note, as the yardstick for this
                // place.
                const auto steepest = getSteepestStep (player.sound);

                // Some cases play on themselves, others just change a setting or call silence. The
                // append that follows renders the result of those, and the tail of the rest.
                c.play (player);
                player.append ({});
                expectLessThan (getSteepestStep (player.sound), steepest * 1.25f * (float) c.numSounding, c.what);
            }
        }
    }

    void testScales()
    {
        beginTest ("values are understood on every scale that projects hold");

        struct Case { const char* what; int parameter; float value, sameAs; };

        // Sets the parameter last, so the waveform cases replace the 2 given here.
        const auto play = [] (int parameter, float value)
        {
            SynthPlayer player;
            auto& layer = player.addLayer();
            auto& oscillator = player.addOscillator (layer, 2.0f);
            oscillator.set (parameter, value);
            return player.play (4800, press ({ 60 }));
        };

        const auto lowest = (float) toStoredValue (Index::synthPulseWidth, 0.006f);

        // Each value must give exactly the samples of its counterpart. For the case that is no
        // number this also shows that none reaches the output, because NaN doesn't even equal
        // itself.
        for (const auto& c : { Case { "pulse width as a share", Index::synthPulseWidth, 0.34f, 34.0f },
                               Case { "the lowest that controls store", Index::synthPulseWidth, lowest, 0.0f },
                               Case { "choice from a control", Index::synthWaveform, 1.4f, 1.0f },
                               Case { "choice past the end", Index::synthWaveform, 7.0f, 3.0f },
                               Case { "no number", Index::synthDetune, std::numeric_limits<float>::quiet_NaN(), -100.0f } })
            expect (play (c.parameter, c.value) == play (c.parameter, c.sameAs), c.what);

        // Relative level on one channel: 0.2 is the peak of this sine at full level.
        const auto measureLayer = [] (float gain, float pan, int channel)
        {
            SynthPlayer player;
            auto& layer = player.addLayer();
            layer.values->gain = gain;
            layer.values->pan = pan;
            player.addOscillator (layer, 0.0f);
            return getPeak (player.play (4800, press ({ 60 }), channel)) / 0.2f;
        };

        expectWithinAbsoluteError (measureLayer (0.5f, 0.0f, 0), 0.5f, 0.001f);    // above 0 a factor
        // -6 dB is 10^(-6/20), or 0.501.
        expectWithinAbsoluteError (measureLayer (-6.0f, 0.0f, 0), 0.501f, 0.001f); // else dB
        // A gain of 0 counts as 0 dB, so pan alone sets the level. It lowers the far side in
        // proportion: 28 % to the right leaves 0.72 on the left.
        expectWithinAbsoluteError (measureLayer (0.0f, 0.28f, 0), 0.72f, 0.001f);  // below 1 a share
        expectWithinAbsoluteError (measureLayer (0.0f, -28.0f, 1), 0.72f, 0.001f); // else per cent
    }

    void testLayers()
    {
        beginTest ("layers answer their keys; the preset's own oscillator doesn't fill in for a module that is switched off");

        SynthPlayer player;
        auto& layer = player.addLayer();
        layer.values->keyEnd = 59;
        auto& oscillator = player.addOscillator (layer, 0.0f);
        expectEquals (getPeak (player.play (2400, press ({ 60 }))), 0.0f);
        // keyEnd is inclusive: key 59 still sounds, while 60 was silent to the last sample.
        expectGreaterThan (getPeak (player.play (2400, press ({ 59 }))), 0.15f);
        // The held note fades rather than stopping dead, so it needs the following 2400 samples to
        // die away before the next check can ask for exact silence.
        player.synth.silence();
        player.play (2400);
        oscillator.set (Index::synthEnabled, 0.0f);
        expectEquals (getPeak (player.play (2400, press ({ 59 }))), 0.0f);

        beginTest ("a layer's own arpeggiator plays its keys; when it is removed nothing hangs");
        {
            SynthPlayer other;
            other.addOscillator (other.addLayer(), 0.0f);
            auto& arpeggiator = *other.snapshot->layers[0].arpeggiators.emplace_back (new PresetValues());
            arpeggiator.arpEnabled = true;
            arpeggiator.set (Index::arpSpeed, 4.0f);
            arpeggiator.set (Index::arpGate, 0.0f); // 25 %
            const auto sound = other.play (24000, press ({ 60 }));
            const auto isLoud = [&] (int start) { return getPeak ({ sound.begin() + start, sound.begin() + start + 1000 }) > 0.1f; };
            // Four steps a second are 12000 samples each, and a gate of 25 % sounds for 3000 of
            // them. So the stretches at 1000 and 13000 lie inside notes, those at 10000 and 22000
            // in the gaps.
            expect (isLoud (1000) && ! isLoud (10000) && isLoud (13000) && ! isLoud (22000));

            // Changes a copy, so the snapshot already played keeps its arpeggiator, and the swap
            // leaves it alive until the end of this block. The key is released only after the
            // swap, when its layer no longer has an arpeggiator to take the release.
            EngineSnapshot::Ptr without (new EngineSnapshot (*other.snapshot));
            without->layers[0].arpeggiators.clear();
            std::swap (other.snapshot, without);
            other.play (24000, release (60));
            expect (! other.synth.isSounding());
        }
    }

    void testClosedFilter()
    {
        beginTest ("a note that starts while its layer's LFO holds the filter closed has no bright tick");

        SynthPlayer player;
        auto& layer = player.addLayer();
        player.addOscillator (layer, 0.0f);

        auto& lfo = *layer.lfos.emplace_back (new PresetValues());
        lfo.set (Index::lfoType, 2.0f); // square: closed in the second half of each second
        lfo.set (Index::lfoDepth, 100.0f);
        lfo.set (Index::lfoRouting, 3.0f);
        // 30000 samples are 0.625 s, so the LFO is in its closed half, and the two stretches of
        // 2400 below end at 0.725 s, still inside it.
        player.play (30000);

        // Holds the start of the note; the next stretch holds the same note settled. At 3520 Hz it
        // is dulled strongly by the closed filter, so a start that slipped through would stand
        // out.
        const auto start = getPeak (player.play (2400, press ({ 105 })));
        expectLessThan (start, 2.0f * getPeak (player.play (2400)));
    }

    void testModulation()
    {
        beginTest ("an LFO module moves its own layer only, the preset's LFO everything");

        SynthPlayer player;
        auto& moved = player.addLayer();
        // The layers are panned hard to opposite sides, so channel 0 carries just the one with the
        // LFO and channel 1 just the other.
        player.addOscillator (moved, 0.0f).set (Index::synthPan, -100.0f);
        player.addOscillator (player.addLayer(), 0.0f).set (Index::synthPan, 100.0f);

        auto& lfo = *player.snapshot->layers[0].lfos.emplace_back (new PresetValues());
        lfo.set (Index::lfoType, 2.0f);
        lfo.set (Index::lfoRate, 5.0f);
        lfo.set (Index::lfoDepth, 100.0f);
        lfo.set (Index::lfoRouting, 4.0f);
        player.play (2400, press ({ 60 }));

        // Lowest peak among 20 stretches of 20 ms. At 5 Hz half an LFO cycle is 4800 samples, so
        // several stretches of 960 lie wholly in the quiet half, and each spans about five waves
        // of key 60, enough for its peak to show the level.
        const auto getQuietest = [&player] (int channel)
        {
            auto quietest = 1.0f;

            for (int i = 0; i < 20; ++i)
                quietest = juce::jmin (quietest, getPeak (player.play (960, {}, channel)));

            return quietest;
        };

        expectLessThan (getQuietest (0), 0.01f);
        expectGreaterThan (getQuietest (1), 0.19f);

        player.snapshot->preset->set (Index::lfoType, 2.0f);
        player.snapshot->preset->set (Index::lfoRate, 5.0f);
        player.snapshot->preset->set (Index::lfoDepth, 50.0f);
        player.snapshot->preset->set (Index::lfoRouting, 4.0f);
        // Depth 50 halves the level in the LFO's low half, from 0.2 to 0.1, now also on the layer
        // that its neighbour's module left alone.
        expectWithinAbsoluteError (getQuietest (1), 0.1f, 0.01f);
    }
};

// The base constructor adds the object to JUCE's list of tests, where a UnitTestRunner finds it,
// so this definition is all the registration needed.
static SynthProcessorTests synthProcessorTests;
