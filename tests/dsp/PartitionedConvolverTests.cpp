#include "dsp/convolution/PartitionedConvolver.h"

class PartitionedConvolverTests final : public juce::UnitTest
{
public:
    PartitionedConvolverTests() : juce::UnitTest ("Convolution in partitions", "dsp") {}

    void runTest() override
    {
        using namespace juce::dsp;

        beginTest ("equals the plain sum, in calls of any size");

        auto random = getRandom();

        // Three levels of partitions, the last one partly filled; and a response shorter than the smallest.
        for (const auto length : { 20000, 40 })
        {
            juce::AudioBuffer<float> response (2, length);

            for (int channel = 0; channel < 2; ++channel)
                for (int i = 0; i < length; ++i)
                    response.setSample (channel, i, 0.1f * (random.nextFloat() - 0.5f));

            PartitionedConvolver convolver;
            convolver.prepare (length);

            for (int round = 0; round < 2; ++round) // the second must not hear the first
            {
                convolver.start (new PartitionedResponse (response));

                // Few impulses keep the plain sum short.
                juce::AudioBuffer<float> input (2, 40000), output (2, 40000);
                input.clear();
                std::vector<std::pair<int, float>> impulses;

                for (int i = 0; i < 50; ++i)
                    impulses.emplace_back (random.nextInt (30000), random.nextFloat() - 0.5f);

                for (const auto& [position, level] : impulses)
                    for (int channel = 0; channel < 2; ++channel)
                        input.addSample (channel, position, level);

                for (int start = 0; start < input.getNumSamples();)
                {
                    const auto count = juce::jmin (1 + random.nextInt (round == 0 ? 100 : 3000), input.getNumSamples() - start);
                    const float* const in[] { input.getReadPointer (0, start), input.getReadPointer (1, start) };
                    float* const out[] { output.getWritePointer (0, start), output.getWritePointer (1, start) };
                    convolver.process (in, out, count);
                    start += count;
                }

                auto largestError = 0.0f;

                for (int channel = 0; channel < 2; ++channel)
                {
                    for (const auto& [position, level] : impulses)
                        for (int i = 0; i < juce::jmin (length, output.getNumSamples() - position); ++i)
                            output.addSample (channel, position + i, -level * response.getSample (channel, i));

                    largestError = juce::jmax (largestError, output.getMagnitude (channel, 0, output.getNumSamples()));
                }

                expectLessThan (largestError, 1.0e-5f, juce::String (length));
            }
        }
    }
};

static PartitionedConvolverTests partitionedConvolverTests;
