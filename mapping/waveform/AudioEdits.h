#pragma once

/** The changes that the waveform editor makes to a sound. Each returns false when there is nothing to change.
    Those that need memory throw std::bad_alloc when there is none. */
namespace AudioEdits
{
    using Sound = juce::AudioBuffer<float>;

    /** The loudest channel reaches full scale. */
    bool normalize (Sound&);

    bool reverse (Sound&);

    /** Keeps these frames. */
    bool trim (Sound&, juce::Range<int> frames);

    /** Over a tenth of a second, or a quarter of a shorter sound. */
    bool fadeIn (Sound&, double sampleRate);

    /** Makes it this many times as long, unless the frames could no longer be counted. */
    bool repeat (Sound&, int times);

    /** A buffer that leaves the machine room to work; the system would promise more than it has. */
    Sound allocate (int numChannels, int numFrames);
}
