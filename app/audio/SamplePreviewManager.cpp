#include "app/audio/SamplePreviewManager.h"

#include "services/SoundFiles.h"

namespace
{
    constexpr int bufferLength = 32768, readAtOnce = 4096, fadeInLength = 128, numFileChannels = 2;
    constexpr int pauseMs = 20; // between two looks at the buffer; it lasts for ten times that even at 96 kHz
}

/** A file on its way to the audio thread. The reading thread fills the buffer, at the device's rate. */
class SamplePreviewManager::Preview final : public juce::ReferenceCountedObject,
                                            private juce::TimeSliceClient
{
public:
    Preview (std::unique_ptr<juce::AudioFormatReader> reader, const std::atomic<double>& deviceRate, juce::TimeSliceThread& threadToUse)
        : fileRate (reader->sampleRate), isMono (reader->numChannels == 1), outputRate (deviceRate),
          source (reader.release(), true), thread (threadToUse)
    {
        source.prepareToPlay (readAtOnce, outputRate);
        resampler.prepareToPlay (readAtOnce, outputRate);
        readMore();
        thread.addTimeSliceClient (this);
    }

    ~Preview() override    { stopReading(); }

    void stopReading()     { thread.removeTimeSliceClient (this); }

    void addTo (float* const* channels, int numChannels, int numSamples) noexcept
    {
        const auto scope = fifo.read (juce::jmin (numSamples, fifo.getNumReady()));
        int position = 0;

        for (auto [start, length] : { std::pair (scope.startIndex1, scope.blockSize1), std::pair (scope.startIndex2, scope.blockSize2) })
        {
            for (int i = 0; i < length; ++i, ++position)
            {
                const auto gain = played < fadeInLength ? (float) played++ / (float) fadeInLength : 1.0f;

                for (int channel = 0; channel < juce::jmin (numChannels, numFileChannels); ++channel)
                    channels[channel][position] += gain * buffer.getSample (channel, start + i);
            }
        }
    }

private:
    int useTimeSlice() override
    {
        readMore();
        return pauseMs;
    }

    void readMore()
    {
        resampler.setResamplingRatio (fileRate / outputRate);

        while (fifo.getFreeSpace() >= readAtOnce && source.getNextReadPosition() < source.getTotalLength() + readAtOnce)
        {
            chunk.clear();
            resampler.getNextAudioBlock (juce::AudioSourceChannelInfo (chunk));

            const auto scope = fifo.write (readAtOnce);

            for (int channel = 0; channel < numFileChannels; ++channel)
            {
                const auto* samples = chunk.getReadPointer (isMono ? 0 : channel);
                buffer.copyFrom (channel, scope.startIndex1, samples, scope.blockSize1);
                buffer.copyFrom (channel, scope.startIndex2, samples + scope.blockSize1, scope.blockSize2);
            }
        }
    }

    const double fileRate;
    const bool isMono;
    const std::atomic<double>& outputRate;
    juce::AudioFormatReaderSource source;
    juce::ResamplingAudioSource resampler { &source, false, numFileChannels };
    juce::TimeSliceThread& thread;

    juce::AudioBuffer<float> chunk { numFileChannels, readAtOnce }, buffer { numFileChannels, bufferLength };
    juce::AbstractFifo fifo { bufferLength };
    int played = 0; // audio thread; counts up to the end of the fade
};

//==============================================================================
SamplePreviewManager::SamplePreviewManager() = default;

SamplePreviewManager::~SamplePreviewManager()
{
    stopPreview();
    readAhead.stopThread (1000);
}

void SamplePreviewManager::playPreview (const juce::File& file)
{
    auto reader = openSound (file);

    if (reader == nullptr)
    {
        stopPreview();
        return;
    }

    readAhead.startThread(); // once
    replace (new Preview (std::move (reader), sampleRate, readAhead));
}

void SamplePreviewManager::stopPreview()    { replace (nullptr); }

void SamplePreviewManager::replace (juce::ReferenceCountedObjectPtr<Preview> next)
{
    playing.publish (next);

    if (current != nullptr)
        current->stopReading();

    current = next;
    startTimer (200);
}

void SamplePreviewManager::timerCallback()
{
    playing.collect(); // the audio thread has let go of the old file by now
    stopTimer();
}

void SamplePreviewManager::addTo (float* const* channels, int numChannels, int numSamples) noexcept
{
    if (auto* preview = playing.read())
        preview->addTo (channels, numChannels, numSamples);
}
