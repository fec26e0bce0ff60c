#include "export/bundle/ShippedProject.h"
#include "services/FileUtil.h"
#include "tests/support/SampledProject.h"

/** A project that is sent to somebody else, who has a library, too. */
struct OtherComputerTests final : public juce::UnitTest
{
    OtherComputerTests() : UnitTest ("Exports on another computer", "export") {}

    static juce::String getSamplePath (const char* name)    { return ".config/Vantrel/GuiAssets/Samples/" + juce::String (name) + "/C3.wav"; }

    static ShippedProject ship (const juce::ValueTree& project)    { return { project, PluginType::instrument }; }

    void runTest() override
    {
        beginTest ("presets whose samples have one name export the same ones, or none, whatever namesakes are there");

        juce::ValueTree project;
        juce::StringArray names;
        std::vector<juce::MemoryBlock> files;

        {
            const ScopedHome maker;
            const auto loud = writeNoise (maker, getSamplePath ("Loud"), 100), soft = writeNoise (maker, getSamplePath ("Soft"), 100);
            project = createSampledProject ({ loud, soft });

            for (const auto& sample : ship (project).samples)
                names.add (sample.name);

            for (const auto& file : { loud, soft })
                file.loadFileAsData (files.emplace_back());
        }

        {
            const ScopedHome withoutThem;
            writeNoise (withoutThem, getSamplePath ("Drums"), 100);
            expectEquals (ship (project).missingSamples.size(), 2);
            expect (ship (project).samples.empty());
        }

        const ScopedHome other;
        writeNoise (other, getSamplePath ("Drums"), 100);

        for (const auto& [name, bytes] : { std::pair ("Loud", files[0]), std::pair ("Soft", files[1]) })
        {
            const auto file = other.createFile (getSamplePath (name));
            file.replaceWithData (bytes.getData(), bytes.getSize());
        }

        juce::StringArray namesThere;

        for (const auto& sample : ship (project).samples)
            namesThere.add (sample.name);

        expectEquals (names.size(), 2);
        expectEquals (namesThere.joinIntoString (" "), names.joinIntoString (" "));
    }
};

static OtherComputerTests otherComputerTests;
