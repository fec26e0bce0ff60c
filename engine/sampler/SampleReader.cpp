#include "engine/sampler/SampleReader.h"

static_assert (SampleData::margin >= SincWeights::mostTaps);

// However the samples are grouped, each one is computed by the same operations in the same order, so that a sound doesn't
// depend on where blocks begin and end.

namespace
{
    /** The compilers' own vectors: one text for every processor. */
    using Four = float __attribute__ ((vector_size (16)));

    Four load (const float* unaligned) noexcept
    {
        Four four;
        std::memcpy (&four, unaligned, sizeof (four));
        return four;
    }

    void store (float* unaligned, Four four) noexcept    { std::memcpy (unaligned, &four, sizeof (four)); }
    Four repeat (float value) noexcept                   { return Four { value, value, value, value }; }

    struct Stereo { Four left, right; };

    /** Reads mono or stereo sounds at four positions a time. The usual numbers of taps are known to the compiler; 0 is any other. */
    template <int numChannels, int knownTaps>
    struct Source
    {
        static Four weighFourFrames (const float* taps, const float* at) noexcept
        {
            const auto four = load (static_cast<const float*> (__builtin_assume_aligned (at, sizeof (Four))));

            if constexpr (numChannels == 1)
                return load (taps) * four;
            else
                return load (taps) * __builtin_shufflevector (four, four, 0, 0, 1, 1)
                       + load (taps + 4) * __builtin_shufflevector (four, four, 2, 2, 3, 3);
        }

        Four readOne (juce::uint64 position) const noexcept
        {
            const auto length = knownTaps > 0 ? knownTaps : numTaps;
            const auto* taps = frames + (std::ptrdiff_t) (position >> 32) * numChannels;
            const auto* at = weights + ((juce::uint32) position >> (32 - phaseBits)) * (size_t) length;
            auto sum = weighFourFrames (taps, at);

            for (int tap = 4; tap < length; tap += 4)
                sum += weighFourFrames (taps + tap * numChannels, at + tap);

            return sum;
        }

        /** Every second value of a sum belongs to the right side, or to the same one. */
        Stereo readFour (juce::uint64 first, juce::uint64 second, juce::uint64 third, juce::uint64 fourth) const noexcept
        {
            const auto a = readOne (first), b = readOne (second), c = readOne (third), d = readOne (fourth);
            const auto ab = __builtin_shufflevector (a, b, 0, 1, 4, 5) + __builtin_shufflevector (a, b, 2, 3, 6, 7);
            const auto cd = __builtin_shufflevector (c, d, 0, 1, 4, 5) + __builtin_shufflevector (c, d, 2, 3, 6, 7);
            const Stereo sound { __builtin_shufflevector (ab, cd, 0, 2, 4, 6), __builtin_shufflevector (ab, cd, 1, 3, 5, 7) };

            if constexpr (numChannels == 1)
                return { sound.left + sound.right, sound.left + sound.right };

            return sound;
        }

        const float* frames;
        const float* weights;
        int numTaps, phaseBits;
    };

    struct Gain
    {
        explicit Gain (const voices::Ramp& ramp) noexcept
            : start (repeat (ramp.start)), perSample (repeat (ramp.perSample)), origin (repeat ((float) ramp.origin)) {}

        Four apply (Four sound, Four samplesInStep) const noexcept    { return sound * (start + perSample * (samplesInStep - origin)); }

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
        auto samplesInStep = repeat ((float) reader.sampleInStep) + Four { 0.0f, 1.0f, 2.0f, 3.0f };

        for (; numSamples >= 4; numSamples -= 4)
        {
            const auto sound = source.readFour (position, position + step, position + 2 * step, position + 3 * step);
            store (left, load (left) + leftGain.apply (sound.left, samplesInStep));
            store (right, load (right) + rightGain.apply (sound.right, samplesInStep));

            samplesInStep += repeat (4.0f);
            position += 4 * step;
            left += 4;
            right += 4;
        }

        if (numSamples == 0)
            return;

        // What comes behind the last position may lie outside
        const auto sound = source.readFour (position, numSamples > 1 ? position + step : position,
                                            numSamples > 2 ? position + 2 * step : position, position);
        const auto leftRest = leftGain.apply (sound.left, samplesInStep), rightRest = rightGain.apply (sound.right, samplesInStep);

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
            case 20:    return addSound<numChannels, 20> (reader, left, right, numSamples);
            case 24:    return addSound<numChannels, 24> (reader, left, right, numSamples);
            case 28:    return addSound<numChannels, 28> (reader, left, right, numSamples);
            case 32:    return addSound<numChannels, 32> (reader, left, right, numSamples);
            case 36:    return addSound<numChannels, 36> (reader, left, right, numSamples);
            case 40:    return addSound<numChannels, 40> (reader, left, right, numSamples);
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
