#include "dsp/convolution/PartitionedConvolver.h"

namespace juce::dsp
{

/** sum += a * b, for the frequencies from start to end. */
static void multiplyAdd (const SplitSpectrum sum, const SplitSpectrum a, const SplitSpectrum b, const int start, const int end) noexcept
{
    // The first two stand alone, they are no complex number.
    const auto atZero = sum.real[0] + a.real[0] * b.real[0];
    const auto atHalfTheRate = sum.imaginary[0] + a.imaginary[0] * b.imaginary[0];

    // The spectra never overlap.
   #if defined (__clang__)
    #pragma clang loop vectorize(assume_safety)
   #endif
    for (int i = start; i < end; ++i)
    {
        const auto aReal = a.real[i], aImaginary = a.imaginary[i], bReal = b.real[i], bImaginary = b.imaginary[i];
        sum.real[i] += aReal * bReal - aImaginary * bImaginary;
        sum.imaginary[i] += aReal * bImaginary + aImaginary * bReal;
    }

    if (start == 0)
    {
        sum.real[0] = atZero;
        sum.imaginary[0] = atHalfTheRate;
    }
}

/** All partitions of one size. */
class PartitionedConvolver::Level
{
public:
    Level (int indexInLayout, int longestResponse)
        : index (indexInLayout),
          size (convolutionLevels[(size_t) index].blockSize),
          sliceSize (jmin (size, 1024)),
          isSpread (convolutionLevels[(size_t) index].leadBlocks > 1),
          transform (size)
    {
        const auto start = convolutionLevels[(size_t) index].getStart();
        const auto end = index + 1 < (int) convolutionLevels.size() ? convolutionLevels[(size_t) index + 1].getStart() : longestResponse;
        numSlots = jmax (1, (jmin (end, longestResponse) - start + size - 1) / size);

        for (auto& channel : channels)
        {
            channel.input.resize ((size_t) (2 * size));
            channel.sum.resize ((size_t) (2 * size));
            channel.output.resize ((size_t) size);
            channel.nextOutput.resize ((size_t) size);
            channel.spectra.resize ((size_t) (numSlots * 2 * size));
        }
    }

    void start (const PartitionedResponse& newResponse) noexcept
    {
        response = &newResponse;
        numPartitions = jmin (numSlots, response->getNumPartitions (index));
        position = numHeard = step = numSteps = 0;

        for (auto& channel : channels)
            for (auto* sound : { &channel.input, &channel.output, &channel.nextOutput })
                std::fill (sound->begin(), sound->end(), 0.0f);
    }

    /** Adds to the output. A call never goes beyond the end of a block. */
    void process (const float* const* input, float* const* output, int numSamples) noexcept
    {
        if (numPartitions == 0)
            return;

        for (size_t c = 0; c < 2; ++c)
        {
            std::copy_n (input[c], numSamples, channels[c].input.begin() + size + position);
            FloatVectorOperations::add (output[c], channels[c].output.data() + position, numSamples);
        }

        position += numSamples;

        if (position == size)
        {
            position = 0;
            workUntil (numSteps);
            startNextBlock();
        }
        else if (isSpread)
        {
            workUntil (numSteps * position / size);
        }
    }

private:
    struct Channel
    {
        std::vector<float> input;              // the last block and the one that comes in
        std::vector<float> sum;                // the spectrum of the next output, while it is worked on
        std::vector<float> output, nextOutput; // what is played now, what the work leads to
        std::vector<float> spectra;            // of the latest blocks, in a ring
    };

    void startNextBlock() noexcept
    {
        const auto playNext = [this]
        {
            for (auto& channel : channels)
                std::swap (channel.output, channel.nextOutput);
        };

        if (isSpread)
            playNext();

        newestSlot = (newestSlot + 1) % numSlots;
        numHeard = jmin (numHeard + 1, numPartitions);
        step = 0;
        numSteps = 2 * size / sliceSize + 2;

        for (size_t i = 0; i < (size_t) (2 * size); ++i)
            transform.getSound()[i] = { channels[0].input[i], channels[1].input[i] };

        for (auto& channel : channels)
            std::copy_n (channel.input.begin() + size, size, channel.input.begin());

        if (! isSpread)
        {
            workUntil (numSteps);
            playNext();
        }
    }

    /** The first step transforms the input, the last transforms back. Each one between them multiplies all partitions
        within a slice of one channel's spectrum, small enough for the sum to stay in the fastest cache. */
    void workUntil (int lastStep) noexcept
    {
        auto& [left, right] = channels;

        for (; step < lastStep; ++step)
        {
            if (step == 0)
            {
                transform.forward (getSpectrum (left, newestSlot), getSpectrum (right, newestSlot));

                for (auto& channel : channels)
                    std::fill (channel.sum.begin(), channel.sum.end(), 0.0f);
            }
            else if (step < numSteps - 1)
            {
                const auto c = (step - 1) % 2;
                const auto start = (step - 1) / 2 * sliceSize;
                auto& channel = channels[(size_t) c];

                for (int partition = 0; partition < numHeard; ++partition)
                    multiplyAdd (getSum (channel), getSpectrum (channel, (newestSlot - partition + numSlots) % numSlots),
                                 response->getPartition (index, c, partition), start, start + sliceSize);
            }
            else
            {
                transform.inverse (getSum (left), getSum (right));

                for (size_t i = 0; i < (size_t) size; ++i)
                {
                    const auto moment = transform.getSound()[(size_t) size + i];
                    left.nextOutput[i] = moment.real();
                    right.nextOutput[i] = moment.imag();
                }
            }
        }
    }

    SplitSpectrum getSpectrum (Channel& channel, int slot) const noexcept
    {
        auto* start = channel.spectra.data() + slot * 2 * size;
        return { start, start + size };
    }

    SplitSpectrum getSum (Channel& channel) const noexcept    { return { channel.sum.data(), channel.sum.data() + size }; }

    const int index, size, sliceSize;
    const bool isSpread;
    StereoTransform transform;
    const PartitionedResponse* response = nullptr;
    int numSlots = 1, newestSlot = 0, numPartitions = 0, numHeard = 0;
    int position = 0, step = 0, numSteps = 0;
    std::array<Channel, 2> channels;
};

//==============================================================================
PartitionedConvolver::PartitionedConvolver() = default;
PartitionedConvolver::~PartitionedConvolver() = default;

void PartitionedConvolver::prepare (int longestResponse)
{
    response = nullptr;
    levels.clear();

    for (int i = 0; i < (int) convolutionLevels.size(); ++i)
        levels.push_back (std::make_unique<Level> (i, longestResponse));
}

void PartitionedConvolver::start (PartitionedResponse::Ptr newResponse) noexcept
{
    response = std::move (newResponse);
    position = 0;

    for (auto& channel : recent)
        channel.fill (0.0f);

    for (auto& level : levels)
        level->start (*response);
}

void PartitionedConvolver::processDirectPart (const float* const* input, float* const* output, int numSamples) noexcept
{
    using Four = float __attribute__ ((vector_size (16)));
    constexpr int width = 16; // sums at a time

    for (int c = 0; c < 2; ++c)
    {
        auto& sound = recent[(size_t) c];
        std::copy_n (input[c], numSamples, sound.begin() + directLength + position);
        const auto* factors = response->getReversedStart (c);

        for (int start = 0; start < numSamples; start += width)
        {
            const auto* samples = sound.data() + position + start + 1;
            Four sums[4] {}, next[4];

            for (int i = 0; i < directLength; ++i)
            {
                std::memcpy (next, samples + i, sizeof (next));

                for (int lane = 0; lane < 4; ++lane)
                    sums[lane] += factors[i] * next[lane];
            }

            std::memcpy (output[c] + start, sums, sizeof (float) * (size_t) jmin (width, numSamples - start));
        }

        if (position + numSamples == directLength)
            std::copy_n (sound.begin() + directLength, directLength, sound.begin());
    }
}

void PartitionedConvolver::process (const float* const* input, float* const* output, int numSamples) noexcept
{
    for (int done = 0; done < numSamples;)
    {
        const auto count = jmin (numSamples - done, directLength - position);
        const float* const in[] { input[0] + done, input[1] + done };
        float* const out[] { output[0] + done, output[1] + done };

        processDirectPart (in, out, count);

        for (auto& level : levels)
            level->process (in, out, count);

        position = (position + count) % directLength;
        done += count;
    }
}

} // namespace juce::dsp
