#pragma once

#include "model/Handover.h"

/** Plays one audio file at a time, as it is, on top of everything else. Message thread, but for addTo(). */
class SamplePreviewManager final : private juce::Timer
{
public:
    SamplePreviewManager();
    ~SamplePreviewManager() override;

    /** From the beginning, in place of what plays now. A file that can't be read only ends that. */
    void playPreview (const juce::File&);
    void stopPreview();

    void setSampleRate (double newSampleRate)    { sampleRate = newSampleRate; }

    /** Audio thread. */
    void addTo (float* const* channels, int numChannels, int numSamples) noexcept;

private:
    class Preview;

    void replace (juce::ReferenceCountedObjectPtr<Preview>);
    void timerCallback() override;

    std::atomic<double> sampleRate { 44100.0 };
    juce::TimeSliceThread readAhead { "Sample preview" };
    juce::ReferenceCountedObjectPtr<Preview> current;
    Handover<Preview> playing;
};
