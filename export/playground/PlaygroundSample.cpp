#include "engine/sampler/SampleFile.h"
#include "engine/sampler/SampleReader.h"
#include "export/playground/PlaygroundEngine.h"
#include "services/SoundFiles.h"

/** So that a loop has no seam where the sound is read between its frames. */
static void continueAtBothEnds (SampleData& sound)
{
    for (int i = 0; i < SampleData::margin; ++i)
    {
        std::copy_n (sound.getFrame (i % sound.numFrames), sound.numChannels, sound.getFrame (sound.numFrames + i));
        std::copy_n (sound.getFrame (sound.numFrames - 1 - i % sound.numFrames), sound.numChannels, sound.getFrame (-1 - i));
    }
}

SampleData::Ptr PlaygroundEngine::readSampleFile (const juce::File& file, juce::String& error, const std::atomic<bool>& cancelled)
{
    SampleFile source;
    source.file = file;

    if (const auto sound = source.read (cancelled); sound != nullptr && sound->numFrames > 0)
    {
        continueAtBothEnds (*sound);
        return sound;
    }

    if (! file.existsAsFile())
        error = "File does not exist: " + file.getFullPathName();
    else
        error = isEmptySound (file) ? "Empty audio file" : "Unsupported audio format: " + file.getFileName();

    return {};
}

void PlaygroundEngine::setSample (SampleData::Ptr sound, const juce::String& name)
{
    SincWeights::forStep (1.0); // they are made at the first call
    samplePlaying = false;
    sampleName = name;

    const juce::ScopedLock noBlockRuns (sampleLock);
    std::swap (sample, sound);
    samplePosition = 0;
}

double PlaygroundEngine::getSampleDurationSeconds() const noexcept
{
    return hasSample() ? sample->numFrames / sample->sampleRate : 0.0;
}

float PlaygroundEngine::getSamplePosition01() const noexcept
{
    return hasSample() ? juce::jlimit (0.0f, 1.0f, (float) samplePosition / (float) sample->numFrames) : 0.0f;
}

void PlaygroundEngine::playSample (int numInputs) noexcept
{
    if (numInputs == 0 || ! samplePlaying)
        return;

    const juce::ScopedTryLock nothingChanges (sampleLock);

    if (! nothingChanges.isLocked() || sample == nullptr)
        return;

    constexpr auto oneFrame = (double) (1ull << 32);
    const auto isLooping = sampleLooping.load();
    const auto numSamples = pluginBuffer.getNumSamples(), rightSide = juce::jmin (1, numInputs - 1);
    const voices::Ramp gain { sampleGain }, rightGain { rightSide == 1 ? sampleGain.load() : 0.0f };

    const auto framesPerSample = sample->sampleRate / currentSampleRate;
    const auto step = (juce::uint64) juce::jmax (1.0, framesPerSample * oneFrame), end = (juce::uint64) sample->numFrames << 32;
    auto first = samplePosition.load();
    auto position = ((juce::uint64) juce::jlimit (0, sample->numFrames - 1, first) << 32) + positionFraction;

    for (int done = 0; done < numSamples;)
    {
        const auto length = (int) juce::jmin ((juce::uint64) (numSamples - done), (end - position + step - 1) / step);
        SampleReader { *sample, SincWeights::forStep (framesPerSample), position, step, gain, rightGain, 0 }
            .addTo (pluginBuffer.getWritePointer (0, done), pluginBuffer.getWritePointer (rightSide, done), length);

        done += length;
        position += (juce::uint64) length * step;

        if (position < end)
            continue;

        position = isLooping ? position % end : 0;

        if (! isLooping)
        {
            samplePlaying = false;
            break;
        }
    }

    positionFraction = (juce::uint32) position;
    samplePosition.compare_exchange_strong (first, (int) (position >> 32)); // unless it was stopped and rewound meanwhile
}
