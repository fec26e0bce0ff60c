#pragma once

#include <juce_core/juce_core.h>

#include <vector>

namespace juce::dsp
{

/** The last samples of one channel. Forgetting them takes no time. */
class SampleMemory
{
public:
    void setLength (int minimumLength)
    {
        samples.assign ((size_t) nextPowerOfTwo (minimumLength), 0.0f);
        mask = (uint32) samples.size() - 1;
        reset();
    }

    /** The sound that comes next fades in over this time, else it would be heard to begin when it returns. */
    void reset (int fadeInSamples = 0) noexcept
    {
        known = 0;
        level = fadeInSamples > 0 ? 0.0f : 1.0f;
        levelStep = 1.0f / (float) jmax (1, fadeInSamples);
    }

    /** The sample written so many writes ago; 1 is the last one. */
    float get (uint32 age) const noexcept
    {
        return age <= known ? samples[(position - age) & mask] : 0.0f;
    }

    void write (float sample) noexcept
    {
        samples[position & mask] = sample * level;
        level = jmin (1.0f, level + levelStep);
        ++position;
        known += known <= mask ? 1 : 0;
    }

private:
    std::vector<float> samples;
    uint32 mask = 0, position = 0, known = 0;
    float level = 1.0f, levelStep = 1.0f;
};

} // namespace juce::dsp
