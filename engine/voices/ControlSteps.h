#pragma once

#include <vector>

#include "engine/voices/Modulation.h"

namespace voices
{
    /** Samples from one computed control value to the next; straight lines join them. The steps count from the first
        sample ever rendered, not from the start of a block, so blocks of every size give the same sound. */
    constexpr int controlStep = 32;

    /** Where a block lies on the grid of control steps. */
    class ControlClock
    {
    public:
        void advance (int numSamples) noexcept                          { position += numSamples; }

        /** The number of the step in which this sample of the block lies, counted from the start of playing. */
        juce::int64 getStep (int sample) const noexcept                 { return (position + sample) / controlStep; }

        /** The samples from this one to the end of its step. */
        int getSamplesLeft (int sample) const noexcept                  { return controlStep - (int) ((position + sample) % controlStep); }

        /** The first sample of the block that starts a step. */
        int getFirstStart() const noexcept                              { return getSamplesLeft (0) % controlStep; }

    private:
        juce::int64 position = 0;
    };

    /** One value for each control step of the present block, by the number of the step. */
    template <typename Value>
    class StepValues
    {
    public:
        void prepare (int maximumBlockSize)
        {
            values.assign ((size_t) juce::nextPowerOfTwo (maximumBlockSize / controlStep + 2), {});
        }

        Value& operator[] (juce::int64 step) noexcept                   { return values[(size_t) step & (values.size() - 1)]; }
        const Value& operator[] (juce::int64 step) const noexcept       { return values[(size_t) step & (values.size() - 1)]; }

    private:
        std::vector<Value> values;
    };
}
