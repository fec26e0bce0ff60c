#include "engine/sampler/SampleFile.h"
#include "tests/TestOptions.h"
#include "tests/engine/TestInstrument.h"

/** Sound files of every kind with random damage: reading them may fail but must neither crash nor hang. */
struct DamagedSoundsTests final : public juce::UnitTest
{
    DamagedSoundsTests() : juce::UnitTest ("Damaged sounds", "Soak") {}

    void runTest() override
    {
        beginTest ("every damaged file is read or refused");

        const juce::TemporaryFile temporary;
        const auto sound = TestInstrument::makeSine (400.0, 48000.0, 3000, 2);
        auto random = getRandom();
        std::vector<juce::MemoryBlock> originals;

        const auto write = [&] (juce::AudioFormat&& format)
        {
            juce::MemoryBlock bytes;
            std::unique_ptr<juce::AudioFormatWriter> writer (format.createWriterFor (new juce::MemoryOutputStream (bytes, false), 48000.0, 2, 16, {}, 0));
            writer->writeFromAudioSampleBuffer (sound, 0, sound.getNumSamples());
            writer = nullptr;
            originals.push_back (bytes);
        };

        write (juce::WavAudioFormat());
        write (juce::AiffAudioFormat());
        write (juce::FlacAudioFormat());
        write (juce::OggVorbisAudioFormat());

        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * TestOptions::get().seconds;
        int numFiles = 0, numRead = 0;

        for (; juce::Time::getMillisecondCounterHiRes() < end; ++numFiles)
        {
            auto bytes = originals[(size_t) random.nextInt ((int) originals.size())];
            const auto headerSize = juce::jmin (200, (int) bytes.getSize());

            for (int i = random.nextInt (8); i >= 0; --i)
                bytes[random.nextInt (random.nextInt (3) > 0 ? headerSize : (int) bytes.getSize())] = (char) (random.nextInt (3) > 0 ? random.nextInt (256) : 255 * random.nextInt (2));

            if (random.nextInt (5) == 0)
                bytes.setSize ((size_t) random.nextInt ((int) bytes.getSize()));

            temporary.getFile().replaceWithData (bytes.getData(), bytes.getSize());

            SampleFile file;
            file.file = temporary.getFile();
            const auto start = juce::Time::getMillisecondCounterHiRes();
            const auto data = file.read (false);
            numRead += data != nullptr ? 1 : 0;

            if (const auto took = juce::Time::getMillisecondCounterHiRes() - start; took > 10000.0)
                expect (false, "took " + juce::String (took) + " ms");
        }

        expect (numRead > 0 && numRead < numFiles);
        logMessage (juce::String (numFiles) + " files, " + juce::String (numRead) + " of them read");
    }
};

static DamagedSoundsTests damagedSoundsTests;
