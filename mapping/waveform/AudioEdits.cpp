#include "mapping/waveform/AudioEdits.h"

AudioEdits::Sound AudioEdits::allocate (int numChannels, int numFrames)
{
    const auto megabytes = (juce::int64) numChannels * numFrames * (juce::int64) sizeof (float) >> 20;

    if (megabytes > juce::SystemStats::getMemorySizeInMegabytes() / 4)
        throw std::bad_alloc();

    return { numChannels, numFrames };
}

bool AudioEdits::normalize (Sound& sound)
{
    const auto gain = 1.0f / sound.getMagnitude (0, sound.getNumSamples());

    if (! std::isfinite (gain))
        return false;

    sound.applyGain (gain);
    return true;
}

bool AudioEdits::reverse (Sound& sound)
{
    sound.reverse (0, sound.getNumSamples());
    return true;
}

bool AudioEdits::trim (Sound& sound, juce::Range<int> frames)
{
    const auto kept = frames.getIntersectionWith ({ 0, sound.getNumSamples() });

    if (kept.isEmpty())
        return false;

    auto result = allocate (sound.getNumChannels(), kept.getLength());

    for (int channel = 0; channel < sound.getNumChannels(); ++channel)
        result.copyFrom (channel, 0, sound, channel, kept.getStart(), kept.getLength());

    sound = std::move (result);
    return true;
}

bool AudioEdits::fadeIn (Sound& sound, double sampleRate)
{
    const auto length = juce::jmin (sound.getNumSamples() / 4, (int) (sampleRate * 0.1));

    for (int channel = 0; channel < sound.getNumChannels(); ++channel)
        for (int i = 0; i < length; ++i)
            sound.getWritePointer (channel)[i] *= (float) i / (float) length;

    return true;
}

bool AudioEdits::repeat (Sound& sound, int times)
{
    const auto length = sound.getNumSamples();

    if ((juce::int64) length * times > std::numeric_limits<int>::max())
        return false;

    auto result = allocate (sound.getNumChannels(), length * times);

    for (int channel = 0; channel < sound.getNumChannels(); ++channel)
        for (int i = 0; i < times; ++i)
            result.copyFrom (channel, i * length, sound, channel, 0, length);

    sound = std::move (result);
    return true;
}
