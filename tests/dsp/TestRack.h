#pragma once

#include "dsp/EffectsProcessor.h"
#include "model/IDs.h"
#include "model/instrument/Catalogue.h"
#include "model/instrument/DefaultTrees.h"
#include "tests/support/AudioThreadGuard.h"

/** An effect rack on an instrument of its own. Settings go through the project tree, as in the application. */
struct TestRack
{
    using Setting = std::pair<int, double>; // catalogue index, value

    explicit TestRack (std::initializer_list<Setting> settings = {}, double rate = 48000.0) : sampleRate (rate)
    {
        for (const auto& [index, value] : settings)
            set (index, value);

        rack.bypassMasterGain = true;
        rack.prepareToPlay (sampleRate, 512);
    }

    juce::ValueTree getPreset() const    { return instrument.getChildWithName (IDs::PRESET); }
    void set (int index, double value)    { getPreset().setProperty (instIDs[(size_t) index], value, nullptr); }

    void process (juce::AudioBuffer<float>& buffer)
    {
        const AudioThreadGuard guard;
        rack.processBlock (buffer, midi);
        offence = offence == nullptr ? guard.getFirstOffence() : offence;
    }

    juce::AudioBuffer<float> play (juce::AudioBuffer<float> sound, int blockSize = 512)
    {
        for (int start = 0; start < sound.getNumSamples(); start += blockSize)
        {
            juce::AudioBuffer<float> block (sound.getArrayOfWritePointers(), 2, start,
                                            juce::jmin (blockSize, sound.getNumSamples() - start));
            process (block);
        }

        return sound;
    }

    /** Feeds the same signal to both sides, in blocks of one size. */
    template <typename Signal>
    juce::AudioBuffer<float> render (double seconds, Signal&& signal, int blockSize = 512)
    {
        juce::AudioBuffer<float> sound (2, (int) (seconds * sampleRate));

        for (int i = 0; i < sound.getNumSamples(); ++i)
            for (int channel = 0; channel < 2; ++channel)
                sound.setSample (channel, i, (float) signal (i));

        return play (std::move (sound), blockSize);
    }

    juce::AudioBuffer<float> renderSine (double seconds, double frequency, int blockSize = 512)
    {
        const auto step = juce::MathConstants<double>::twoPi * frequency / sampleRate;
        return render (seconds, [step] (int i) { return 0.25 * std::sin (step * i); }, blockSize);
    }

    /** What the rack does to a sine of 0.25, in dB, once it has settled. */
    double measureGainDb (double frequency)
    {
        const auto sound = renderSine (1.0, frequency);
        const auto settled = sound.getNumSamples() / 2;
        const auto level = sound.getRMSLevel (0, settled, sound.getNumSamples() - settled);
        return juce::Decibels::gainToDecibels (level / (0.25 * std::sqrt (0.5)), -200.0);
    }

    double sampleRate;
    juce::ValueTree instrument = createInstrumentState();
    EffectsProcessor rack { instrument };
    juce::MidiBuffer midi;
    const char* offence = nullptr; // what the rack did first that an audio thread must not do
};
