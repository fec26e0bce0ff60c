#pragma once

#include "tests/support/TestInstrument.h"

/** Notes played to an instrument plug-in, and to the application's engine for comparison. */
namespace Phrase
{
    using Events = std::vector<TestInstrument::Event>;

    inline constexpr double sampleRate = 48000.0;
    inline constexpr int blockSize = 512, length = 96 * blockSize;

    /** From the very first sample on, with pedal, bend, and a soft and a loud key. */
    inline Events create()
    {
        using Message = juce::MidiMessage;
        const auto on = TestInstrument::on;
        const auto off = TestInstrument::off;

        return { { 0, on (60, 127) }, { 5000, on (67, 40) }, { 9000, Message::controllerEvent (1, 64, 127) }, { 10000, off (60) },
                 { 15000, Message::pitchWheel (1, 16383) }, { 25000, Message::controllerEvent (1, 64, 0) }, { 30000, off (67) } };
    }

    /** The plug-in must be prepared. */
    inline juce::AudioBuffer<float> play (juce::AudioProcessor& plugin, const Events& events, int numSamples = length)
    {
        juce::AudioBuffer<float> sound (2, numSamples);

        for (int start = 0; start < numSamples; start += blockSize)
        {
            juce::AudioBuffer<float> block (sound.getArrayOfWritePointers(), 2, start, juce::jmin (blockSize, numSamples - start));
            juce::MidiBuffer midi;

            for (int channel = 0; channel < 2; ++channel)
                juce::FloatVectorOperations::fill (block.getWritePointer (channel), 0.5f, block.getNumSamples()); // as hosts leave it

            for (const auto& event : events)
                if (event.sample >= start && event.sample < start + blockSize)
                    midi.addEvent (event.message, event.sample - start);

            plugin.processBlock (block, midi);
        }

        return sound;
    }

    inline juce::AudioBuffer<float> playInApplication (const juce::ValueTree& preset, const Events& events)
    {
        TestInstrument application;
        application.engine.samplerProcessor.loadPreset (preset);
        application.reload();
        application.engine.prepare (sampleRate, blockSize);
        return application.play (length, events, blockSize);
    }

    inline float getLargestDifference (const juce::AudioBuffer<float>& first, juce::AudioBuffer<float> second)
    {
        for (int channel = 0; channel < 2; ++channel)
            second.addFrom (channel, 0, first, channel, 0, first.getNumSamples(), -1.0f);

        return second.getMagnitude (0, first.getNumSamples());
    }
}
