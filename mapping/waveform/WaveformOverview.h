#pragma once

/** The outline of a sound file, read in one pass in the background. */
class WaveformOverview final : private juce::TimeSliceClient,
                               private juce::ChangeListener
{
public:
    ~WaveformOverview() override;

    /** It is empty when the file is missing or no sound. */
    void load (const juce::File&);
    bool isComplete() const;

    /** All channels, in the colour that is set. The part is a share of the length, 0 to 1. */
    void draw (juce::Graphics&, juce::Rectangle<int> area, juce::Range<double> part) const;

    /** There is more to draw. */
    std::function<void()> onChange;

private:
    int useTimeSlice() override;
    void changeListenerCallback (juce::ChangeBroadcaster*) override    { juce::NullCheckedInvocation::invoke (onChange); }

    juce::AudioFormatManager noFormats; // the thumbnail reads nothing itself: it would jump about in the file
    juce::AudioThumbnailCache cache { 1 };
    std::unique_ptr<juce::AudioThumbnail> thumbnail;

    // The cache's thread has these while it reads
    std::unique_ptr<juce::AudioFormatReader> reader;
    juce::AudioBuffer<float> block;
    juce::int64 position = 0;
};
