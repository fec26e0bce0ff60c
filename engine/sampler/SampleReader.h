#pragma once

#include "engine/sampler/SampleData.h"
#include "engine/sampler/SincWeights.h"
#include "engine/voices/Ramp.h"

/** The innermost loop of the sampler: reads a sound between its frames and adds it to the mix. */
struct SampleReader
{
    const SampleData& data;
    const SincWeights& weights;
    juce::uint64 position, step;        // in frames, with 32 bits behind the point
    voices::Ramp leftGain, rightGain;
    int sampleInStep;                   // where the ramps stand

    /** Audio thread. All positions must lie within the data. */
    void addTo (float* left, float* right, int numSamples) const noexcept;
};
