/*
 * Builds an instrument in memory, with sound files in a temporary folder, and runs the engine
 * block by block into a buffer. A test writes a sound with writeFile, hangs it into the tree with
 * addSample, lets the engine take it over with reload or waitForEdits, and then calls play. The
 * engine lives on between calls of play, so a note can be started in one and released in a later
 * one. Two free functions measure the result: its exact frequency and its largest jump.
 */
#pragma once

#include "engine/AudioModuleManager.h"
#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"
#include "tests/support/Messages.h"

/** An instrument whose samples the test writes itself, played without an audio device. */
struct TestInstrument
{
    ~TestInstrument()    { folder.deleteRecursively(); }

    /* All channels hold the same wave, which starts at phase 0. */
    static juce::AudioBuffer<float> makeSine (double frequency, double sampleRate, int numFrames, int numChannels = 1, float level = 0.5f)
    {
        juce::AudioBuffer<float> sine (numChannels, numFrames);

        for (int channel = 0; channel < numChannels; ++channel)
            for (int i = 0; i < numFrames; ++i)
                sine.setSample (channel, i, level * (float) std::sin (juce::MathConstants<double>::twoPi * frequency * i / sampleRate));

        return sine;
    }

    juce::File writeFile (const juce::String& name, const juce::AudioBuffer<float>& sound, double sampleRate) const
    {
        const auto file = folder.getChildFile (name);
        /* JUCE opens an existing file for writing at its end, so an old sound would stay in front
           of the new one. */
        file.deleteFile();
        juce::WavAudioFormat format;
        /* With 32 bits JUCE writes floating point, so the samples aren't rounded to whole steps.
           The writer owns the stream and completes the file when it goes out of scope on return. */
        std::unique_ptr<juce::AudioFormatWriter> writer (format.createWriterFor (file.createOutputStream().release(), sampleRate,
                                                                                 (unsigned int) sound.getNumChannels(), 32, {}, 0));
        writer->writeFromAudioSampleBuffer (sound, 0, sound.getNumSamples());
        return file;
    }

    /** On all keys, root note 60, in the last layer of the first preset. */
    juce::ValueTree addSample (const juce::File& file)
    {
        auto sample = createSampleState (file, 60, { 0, 127 }, { 0, 127 });
        /* No undo manager is given, so this can't be undone. The returned tree refers to the same
           node, so a test can edit the sample through it later. */
        getLayer().appendChild (sample, nullptr);
        return sample;
    }

    juce::ValueTree getPreset() const    { return tree.getChildWithName (IDs::PRESET); }

    juce::ValueTree getLayer() const
    {
        /* Stays invalid when the preset has no layer. */
        juce::ValueTree last;

        for (const auto& child : getPreset())
            if (child.hasType (IDs::LAYER))
                last = child;

        return last;
    }

    struct Event { int sample; juce::MidiMessage message; };

    static juce::MidiMessage on (int key, int velocity = 127)    { return juce::MidiMessage::noteOn (1, key, (juce::uint8) velocity); }
    static juce::MidiMessage off (int key)                       { return juce::MidiMessage::noteOff (1, key); }

    /** Events count from the start of this call. */
    juce::AudioBuffer<float> play (int numSamples, const std::vector<Event>& events, int blockSize = 512, int numChannels = 2)
    {
        juce::AudioBuffer<float> output (numChannels, numSamples);

        /* The last block may be shorter: 1200 samples in blocks of 512 make 512, 512 and 176. */
        for (int start = 0; start < numSamples; start += blockSize)
        {
            const auto length = juce::jmin (blockSize, numSamples - start);
            std::vector<float*> channels;
            juce::MidiBuffer midi;

            for (int channel = 0; channel < numChannels; ++channel)
                channels.push_back (output.getWritePointer (channel, start));

            /* Positions become relative to the block: with blocks of 512, an event at 600 goes
               into the second one at 88. An event at numSamples or later is not sent. */
            for (const auto& event : events)
                if (event.sample >= start && event.sample < start + length)
                    midi.addEvent (event.message, event.sample - start);

            engine.processAudioWithMidi (channels.data(), numChannels, length, midi);
        }

        return output;
    }

    /** What was edited is taken over while notes sound on. */
    static void waitForEdits()    { runMessages (150); }

    /** The samples are read and what was edited is taken over; notes end. */
    void reload()    { engine.samplerProcessor.reloadSamples(); }

    /* createTempFile only finds a free name; the folder is made here. */
    const juce::File folder = []
    {
        const auto created = juce::File::createTempFile ("instrument");
        created.createDirectory();
        return created;
    }();

    /* The tree and the keyboard must stay declared before the engine, which is built from them and
       has to be destroyed first. */
    juce::ValueTree tree = createInstrumentState();
    juce::MidiKeyboardState keyboard;
    AudioModuleManager engine { tree, keyboard };
};

/** Where a sound of about this frequency really lies, from the turn of its phase between two stretches. */
inline double measureFrequency (const float* samples, int numSamples, double expected, double sampleRate)
{
    /* Each half is summed against a tone of the expected frequency. If the sound is off by d Hz,
       the angle of the sum turns by d * half / sampleRate of a circle from the first half to the
       second. With 8820 samples at 44100 Hz, 441 Hz measured against 440 turns a tenth of a
       circle, and 0.1 * 44100 / 4410 gives back 1 Hz. More than half a circle can't be told from a
       turn the other way, so here the guess must be within 5 Hz. */
    const auto half = numSamples / 2;
    std::complex<double> sums[2];

    for (int part = 0; part < 2; ++part)
        for (int i = 0; i < half; ++i)
        {
            /* Fades each half in and out, so that other frequencies in the sound disturb the sum
               less. */
            const auto window = 0.5 - 0.5 * std::cos (juce::MathConstants<double>::twoPi * (i + 0.5) / half);
            sums[part] += window * samples[part * half + i]
                            * std::polar (1.0, -juce::MathConstants<double>::twoPi * expected * (part * half + i) / sampleRate);
        }

    return expected + std::arg (sums[1] / sums[0]) / juce::MathConstants<double>::twoPi * sampleRate / half;
}

/** The largest difference from one sample to the next. */
inline float getSteepest (const juce::AudioBuffer<float>& sound, int start = 0, int numSamples = -1)
{
    float steepest = 0.0f;
    const auto end = numSamples < 0 ? sound.getNumSamples() : start + numSamples;

    /* Each sample is compared with the one before it, so a start above 0 includes the step into
       the first sample of the range. */
    for (int channel = 0; channel < sound.getNumChannels(); ++channel)
        for (int i = juce::jmax (1, start); i < end; ++i)
            steepest = juce::jmax (steepest, std::abs (sound.getSample (channel, i) - sound.getSample (channel, i - 1)));

    return steepest;
}
