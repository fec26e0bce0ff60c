#include "engine/sampler/SampleReader.h"

// However the samples are grouped, each one is computed by the same operations in the same order, so that a sound doesn't
// depend on where blocks begin and end.

namespace
{
    struct Frame { const float* taps; juce::uint32 phase; };

    Frame getFrame (const SampleReader& reader, juce::uint64 position) noexcept
    {
        return { reader.data.getFrame ((int) (position >> 32) - SincWeights::tapsBefore),
                 (juce::uint32) position >> (32 - SincWeights::phaseBits) };
    }

   #if JUCE_USE_SSE_INTRINSICS
    using Four = __m128;

    Four multiplyAndAdd (const float* taps, const float* weights) noexcept
    {
        return _mm_add_ps (_mm_mul_ps (_mm_loadu_ps (taps), _mm_load_ps (weights)),
                           _mm_mul_ps (_mm_loadu_ps (taps + 4), _mm_load_ps (weights + 4)));
    }

    Four add (Four a, Four b) noexcept { return _mm_add_ps (a, b); }

    struct Stereo { Four left, right; };

    /** Four samples, at these positions. */
    Stereo read (const SampleReader& reader, const std::array<juce::uint64, 4>& positions) noexcept
    {
        Four sums[4];

        if (reader.data.numChannels == 1)
        {
            for (size_t i = 0; i < 4; ++i)
            {
                const auto frame = getFrame (reader, positions[i]);
                sums[i] = multiplyAndAdd (frame.taps, reader.weights.getMono (frame.phase));
            }

            _MM_TRANSPOSE4_PS (sums[0], sums[1], sums[2], sums[3]);
            const auto mono = add (add (sums[0], sums[1]), add (sums[2], sums[3]));
            return { mono, mono };
        }

        for (size_t i = 0; i < 4; ++i)
        {
            const auto frame = getFrame (reader, positions[i]);
            const auto* weights = reader.weights.getStereo (frame.phase);
            sums[i] = add (multiplyAndAdd (frame.taps, weights), multiplyAndAdd (frame.taps + 8, weights + 8)); // left, right, left, right
        }

        const auto first = add (_mm_movelh_ps (sums[0], sums[1]), _mm_movehl_ps (sums[1], sums[0]));
        const auto second = add (_mm_movelh_ps (sums[2], sums[3]), _mm_movehl_ps (sums[3], sums[2]));
        return { _mm_shuffle_ps (first, second, _MM_SHUFFLE (2, 0, 2, 0)), _mm_shuffle_ps (first, second, _MM_SHUFFLE (3, 1, 3, 1)) };
    }

    Four getGains (const voices::Ramp& ramp, Four samplesInStep) noexcept
    {
        return add (_mm_set1_ps (ramp.start), _mm_mul_ps (_mm_set1_ps (ramp.perSample),
                                                          _mm_sub_ps (samplesInStep, _mm_set1_ps ((float) ramp.origin))));
    }

    void addFour (float* output, Four values) noexcept    { _mm_storeu_ps (output, add (_mm_loadu_ps (output), values)); }
   #endif
}

#if JUCE_USE_SSE_INTRINSICS

void SampleReader::addTo (float* left, float* right, int numSamples) const noexcept
{
    auto at = position;
    auto samplesInStep = add (_mm_set1_ps ((float) sampleInStep), _mm_setr_ps (0.0f, 1.0f, 2.0f, 3.0f));

    const auto readFour = [&] (const std::array<juce::uint64, 4>& positions) -> Stereo
    {
        const auto sound = read (*this, positions);
        return { _mm_mul_ps (sound.left, getGains (leftGain, samplesInStep)), _mm_mul_ps (sound.right, getGains (rightGain, samplesInStep)) };
    };

    int done = 0;

    for (; done + 4 <= numSamples; done += 4)
    {
        const auto sound = readFour ({ at, at + step, at + 2 * step, at + 3 * step });
        addFour (left + done, sound.left);
        addFour (right + done, sound.right);
        samplesInStep = add (samplesInStep, _mm_set1_ps (4.0f));
        at += 4 * step;
    }

    if (const auto rest = numSamples - done; rest > 0) // the positions behind the last one may lie outside
    {
        const auto sound = readFour ({ at, rest > 1 ? at + step : at, rest > 2 ? at + 2 * step : at, at });
        alignas (16) float leftRest[4], rightRest[4];
        _mm_store_ps (leftRest, sound.left);
        _mm_store_ps (rightRest, sound.right);

        for (int i = 0; i < rest; ++i)
        {
            left[done + i] += leftRest[i];
            right[done + i] += rightRest[i];
        }
    }
}

#else

void SampleReader::addTo (float* left, float* right, int numSamples) const noexcept
{
    for (int i = 0; i < numSamples; ++i)
    {
        const auto frame = getFrame (*this, position + (juce::uint64) i * step);
        const auto* frameWeights = weights.getMono (frame.phase);
        float leftSum = 0.0f, rightSum = 0.0f;

        for (int tap = 0; tap < SincWeights::numTaps; ++tap)
        {
            const auto* values = frame.taps + tap * data.numChannels;
            leftSum += values[0] * frameWeights[tap];
            rightSum += values[data.numChannels - 1] * frameWeights[tap];
        }

        left[i] += leftSum * leftGain.at (sampleInStep + i);
        right[i] += rightSum * rightGain.at (sampleInStep + i);
    }
}

#endif
