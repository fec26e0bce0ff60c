/*
 * Lets a test run a DeviceCallback without sound hardware. The device itself only gives fixed
 * answers, one sample rate, one block size, two outputs and no inputs, while opening, starting and
 * stopping it do nothing. No block arrives on its own: the test calls the static play, which hands
 * a buffer straight to the callback and returns what it holds afterwards. That call needs no
 * device object, so its length is free of the block size reported here.
 */
#pragma once

#include "app/audio/DeviceCallback.h"

/** An audio device whose blocks the test asks for itself. */
class TestDevice : public juce::AudioIODevice
{
public:
    TestDevice (double rate, int size, const juce::String& type = "Test")
        : AudioIODevice ("Test", type), sampleRate (rate), blockSize (size) {}

    juce::StringArray getOutputChannelNames() override                      { return { "Left", "Right" }; }
    juce::StringArray getInputChannelNames() override                       { return {}; }
    juce::Array<double> getAvailableSampleRates() override                  { return { sampleRate }; }
    juce::Array<int> getAvailableBufferSizes() override                     { return { blockSize }; }
    int getDefaultBufferSize() override                                     { return blockSize; }
    /* An empty string is JUCE's sign of success, so opening works with whatever rate and size are
       asked for, and both are ignored. */
    juce::String open (const juce::BigInteger&, const juce::BigInteger&, double, int) override    { return {}; }
    void close() override {}
    bool isOpen() override                                                  { return true; }
    void start (juce::AudioIODeviceCallback*) override {}
    void stop() override {}
    bool isPlaying() override                                               { return true; }
    juce::String getLastError() override                                    { return {}; }
    int getCurrentBufferSizeSamples() override                              { return blockSize; }
    double getCurrentSampleRate() override                                  { return sampleRate; }
    int getCurrentBitDepth() override                                       { return 32; }
    /* Binary 11: channels 0 and 1 are on, in step with the two output names above. */
    juce::BigInteger getActiveOutputChannels() const override               { return 3; }
    juce::BigInteger getActiveInputChannels() const override                { return 0; }
    int getOutputLatencyInSamples() override                                { return 0; }
    int getInputLatencyInSamples() override                                 { return 0; }

    /** What the callback plays next, from a buffer that was full of something else. */
    static juce::AudioBuffer<float> play (DeviceCallback& callback, int numSamples)
    {
        juce::AudioBuffer<float> output (2, numSamples);

        /* 7 is far outside the usual range of -1 to 1, so a callback that adds to the buffer, or
           leaves part of it alone, shows in the result. */
        for (int channel = 0; channel < 2; ++channel)
            juce::FloatVectorOperations::fill (output.getWritePointer (channel), 7.0f, numSamples);

        callback.audioDeviceIOCallbackWithContext (nullptr, 0, output.getArrayOfWritePointers(), 2, numSamples, {});
        return output;
    }

private:
    const double sampleRate;
    const int blockSize;
};
