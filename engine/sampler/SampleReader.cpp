#include "engine/sampler/SampleReader.h"

static_assert (SampleData::margin >= SincWeights::mostTaps);

#if JUCE_USE_SSE_INTRINSICS

// However the samples are grouped, each one is computed by the same operations in the same order, so that a sound doesn't
// depend on where blocks begin and end.

namespace
{
    using Four = __m128;

    Four add (Four a, Four b) noexcept                          { return _mm_add_ps (a, b); }
    Four multiply (const float* taps, Four weights) noexcept    { return _mm_mul_ps (_mm_loadu_ps (taps), weights); }

    struct Stereo { Four left, right; };

    /** Reads mono or stereo sounds at four positions a time. The usual numbers of taps are known to the compiler; 0 is any other. */
    template <int numChannels, int knownTaps>
    struct Source
    {
        static Four weighFourFrames (const float* taps, const float* at) noexcept
        {
            const auto four = _mm_load_ps (at);

            if constexpr (numChannels == 1)
                return multiply (taps, four);
            else
                return add (multiply (taps, _mm_unpacklo_ps (four, four)), multiply (taps + 4, _mm_unpackhi_ps (four, four)));
        }

        Four readOne (juce::uint64 position) const noexcept
        {
            const auto length = knownTaps > 0 ? knownTaps : numTaps;
            const auto* taps = frames + (std::ptrdiff_t) (position >> 32) * numChannels;
            const auto* at = weights + ((juce::uint32) position >> (32 - (knownTaps > 0 ? SincWeights::finestPhaseBits : phaseBits))) * (size_t) length;
            auto sum = weighFourFrames (taps, at);

            for (int tap = 4; tap < length; tap += 4)
                sum = add (sum, weighFourFrames (taps + tap * numChannels, at + tap));

            return sum;
        }

        Stereo readFour (juce::uint64 first, juce::uint64 second, juce::uint64 third, juce::uint64 fourth) const noexcept
        {
            auto a = readOne (first), b = readOne (second), c = readOne (third), d = readOne (fourth);

            if constexpr (numChannels == 1)
            {
                _MM_TRANSPOSE4_PS (a, b, c, d);
                const auto sum = add (add (a, b), add (c, d));
                return { sum, sum };
            }

            const auto ab = add (_mm_movelh_ps (a, b), _mm_movehl_ps (b, a)); // left, right, left, right
            const auto cd = add (_mm_movelh_ps (c, d), _mm_movehl_ps (d, c));
            return { _mm_shuffle_ps (ab, cd, _MM_SHUFFLE (2, 0, 2, 0)), _mm_shuffle_ps (ab, cd, _MM_SHUFFLE (3, 1, 3, 1)) };
        }

        const float* frames;
        const float* weights;
        int numTaps, phaseBits;
    };

    struct Gain
    {
        explicit Gain (const voices::Ramp& ramp) noexcept
            : start (_mm_set1_ps (ramp.start)), perSample (_mm_set1_ps (ramp.perSample)), origin (_mm_set1_ps ((float) ramp.origin)) {}

        Four apply (Four sound, Four samplesInStep) const noexcept
        {
            return _mm_mul_ps (sound, add (start, _mm_mul_ps (perSample, _mm_sub_ps (samplesInStep, origin))));
        }

        Four start, perSample, origin;
    };

    template <int numChannels, int knownTaps>
    void addSound (const SampleReader& reader, float* left, float* right, int numSamples) noexcept
    {
        const auto& set = reader.weights;
        const Source<numChannels, knownTaps> source { reader.data.getFrame (-set.tapsBefore), set.get (0), set.numTaps, set.phaseBits };
        const Gain leftGain (reader.leftGain), rightGain (reader.rightGain);
        const auto step = reader.step;
        auto position = reader.position;
        auto samplesInStep = add (_mm_set1_ps ((float) reader.sampleInStep), _mm_setr_ps (0.0f, 1.0f, 2.0f, 3.0f));

        for (; numSamples >= 4; numSamples -= 4)
        {
            const auto sound = source.readFour (position, position + step, position + 2 * step, position + 3 * step);
            _mm_storeu_ps (left, add (_mm_loadu_ps (left), leftGain.apply (sound.left, samplesInStep)));
            _mm_storeu_ps (right, add (_mm_loadu_ps (right), rightGain.apply (sound.right, samplesInStep)));

            samplesInStep = add (samplesInStep, _mm_set1_ps (4.0f));
            position += 4 * step;
            left += 4;
            right += 4;
        }

        if (numSamples == 0)
            return;

        // What comes behind the last position may lie outside
        const auto sound = source.readFour (position, numSamples > 1 ? position + step : position, numSamples > 2 ? position + 2 * step : position, position);
        alignas (16) float leftRest[4], rightRest[4];
        _mm_store_ps (leftRest, leftGain.apply (sound.left, samplesInStep));
        _mm_store_ps (rightRest, rightGain.apply (sound.right, samplesInStep));

        for (int i = 0; i < numSamples; ++i)
        {
            left[i] += leftRest[i];
            right[i] += rightRest[i];
        }
    }

    template <int numChannels>
    void addSound (const SampleReader& reader, float* left, float* right, int numSamples) noexcept
    {
        switch (reader.weights.numTaps)
        {
            case 8:     return addSound<numChannels, 8> (reader, left, right, numSamples);
            case 12:    return addSound<numChannels, 12> (reader, left, right, numSamples);
            case 16:    return addSound<numChannels, 16> (reader, left, right, numSamples);
            default:    return addSound<numChannels, 0> (reader, left, right, numSamples);
        }
    }
}

void SampleReader::addTo (float* left, float* right, int numSamples) const noexcept
{
    if (data.numChannels == 1)
        addSound<1> (*this, left, right, numSamples);
    else
        addSound<2> (*this, left, right, numSamples);
}

#else

void SampleReader::addTo (float* left, float* right, int numSamples) const noexcept
{
    for (int i = 0; i < numSamples; ++i)
    {
        const auto at = position + (juce::uint64) i * step;
        const auto* taps = data.getFrame ((int) (at >> 32) - weights.tapsBefore);
        const auto* tapWeights = weights.get ((juce::uint32) at);
        float leftSum = 0.0f, rightSum = 0.0f;

        for (int tap = 0; tap < weights.numTaps; ++tap, taps += data.numChannels)
        {
            leftSum += taps[0] * tapWeights[tap];
            rightSum += taps[data.numChannels - 1] * tapWeights[tap];
        }

        left[i] += leftSum * leftGain.at (sampleInStep + i);
        right[i] += rightSum * rightGain.at (sampleInStep + i);
    }
}

#endif
