#pragma once

#include <juce_core/juce_core.h>

namespace ASPiK
{

/** What every per-sample processor can do. Used by one thread at a time. */
class IAudioSignalProcessor
{
public:
    virtual ~IAudioSignalProcessor() = default;

    /** Forgets the sound and takes the new rate. */
    virtual bool reset (double sampleRate) = 0;
    virtual double processAudioSample (double xn) = 0;
    virtual bool canProcessAudioFrame()    { return false; }
    virtual void setSampleRate (double)    {}

    virtual void enableAuxInput (bool)    {}
    virtual double processAuxInputAudioSample (double xn)    { return xn; }

    virtual bool processAudioFrame (const float* /*inputFrame*/, float* /*outputFrame*/,
                                    juce::uint32 /*inputChannels*/, juce::uint32 /*outputChannels*/)
    {
        return false;
    }
};

} // namespace ASPiK
