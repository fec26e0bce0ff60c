#include "bench/Bench.h"

#include "dsp/visualeq/VisualEQProcessor.h"
#include "model/IDs.h"
#include "model/visualeq/VisualEQLinking.h"

namespace
{
    /** Noise through the Visual EQ with these settings. */
    double measure (int blockSize, const std::vector<std::pair<juce::String, float>>& settings)
    {
        juce::ValueTree preset (IDs::PRESET);
        Vantrel::VisualEQLinking::ensureState (preset);

        for (const auto& [linkID, value] : settings)
            Vantrel::VisualEQLinking::setControlValue (preset, linkID, value);

        Vantrel::DSP::VisualEQProcessor processor;
        processor.prepare (48000.0, blockSize);
        processor.loadState (preset.getChildWithName (IDs::visualEQState));

        juce::AudioBuffer<float> noise, block;
        noise.setSize (2, blockSize);
        juce::Random random (1);

        for (int channel = 0; channel < 2; ++channel)
            for (int i = 0; i < blockSize; ++i)
                noise.setSample (channel, i, random.nextFloat() - 0.5f);

        return Benchmark::percentOfCore (48000.0, blockSize, 480000 / blockSize, [&]
        {
            block.makeCopyOf (noise, true);
            processor.processBlock (block);
        });
    }

    std::vector<std::pair<juce::String, float>> createBands()
    {
        std::vector<std::pair<juce::String, float>> settings;

        for (int i = 0; i < 5; ++i)
            settings.push_back ({ "veq:band:" + juce::String (i) + ":gain", 0.7f });

        return settings;
    }

    std::vector<std::pair<juce::String, float>> createEverything()
    {
        auto settings = createBands();

        for (int i = 0; i < 10; ++i)
            settings.push_back ({ "veq:graphic:" + juce::String (i), 0.6f });

        for (const auto* id : { "veq:dynamic:on", "veq:mb:bands", "veq:transient:on", "veq:transient:attack" })
            settings.push_back ({ id, 1.0f });

        return settings;
    }

    Benchmark flat { "effects/visual-eq-flat", "%", [] { return measure (512, {}); } };
    Benchmark bands { "effects/visual-eq", "%", [] { return measure (512, createBands()); } };
    Benchmark bandsInSmallBlocks { "effects/visual-eq-64", "%", [] { return measure (64, createBands()); } };
    Benchmark everything { "effects/visual-eq-everything", "%", [] { return measure (512, createEverything()); } };
}
