#include "export/bundle/VantrelPluginInfo.h"
#include "export/container/MonolithReader.h"
#include "export/container/MonolithWriter.h"
#include "export/container/Scrambling.h"
#include "services/SoundFiles.h"
#include "tests/support/FullDisk.h"
#include "tests/support/SampledProject.h"

class MonolithTests final : public juce::UnitTest
{
public:
    MonolithTests() : UnitTest ("Container", "export") {}

    void runTest() override
    {
        testSamples();
        testLayout();
        testDamage();
        testFailures();
        testInfoRecord();
    }

private:
    static juce::MemoryBlock readRest (juce::InputStream& stream)
    {
        juce::MemoryBlock bytes;
        stream.readIntoMemoryBlock (bytes);
        return bytes;
    }

    static juce::AudioBuffer<float> decode (std::unique_ptr<juce::InputStream> stream)
    {
        const auto reader = openSound (std::move (stream));

        if (reader == nullptr)
            return {};

        juce::AudioBuffer<float> sound ((int) reader->numChannels, (int) reader->lengthInSamples);
        reader->read (&sound, 0, sound.getNumSamples(), 0, true, true);
        return sound;
    }

    void testSamples()
    {
        beginTest ("samples come back bit for bit, also from the middle and after going back");

        const ScopedHome home;
        const auto soft = writeNoise (home, "soft/C3.wav", 150000), loud = writeNoise (home, "loud/C3.wav", 9000);
        const auto project = createSampledProject ({ soft, loud, soft });
        const auto file = home.createFile ("PluginData.rom", "older");

        for (const auto format : { Monolith::ExportSettings::flac, Monolith::ExportSettings::wav })
        {
            Monolith::Writer writer;
            writer.open (file, 0x44434241, false);
            juce::String error;
            expect (writer.addInstrument (project) && writer.addInstrumentSamples (project, error, { 24, format }),
                    error);
            expectLessThan (file.getSize(), soft.getSize() * 3 / 2, "a file that is used twice is packed once");

            Monolith::Reader reader;
            reader.open (file);
            expect (reader.getInstrument().isEquivalentTo (project));

            for (const auto& sample : { soft, loud })
            {
                const auto id = Monolith::hashPath (sample.getFullPathName());
                const auto original = decode (sample.createInputStream());
                expect (original.getNumSamples() > 0 && decode (reader.findSample (id)) == original);
                expect (reader.findImage (id) == nullptr);

                const auto whole = readRest (*reader.findSample (id));
                const auto stream = reader.findSample (id);
                expect (stream->setPosition (5000)
                            && readRest (*stream) == juce::MemoryBlock (whole.begin() + 5000, whole.getSize() - 5000));
                expect (stream->setPosition (0) && readRest (*stream) == whole);
            }
        }
    }

    void testLayout()
    {
        beginTest ("a chunk is its state in the clear and one run of scrambled bytes; the next goes on from there");

        const ScopedHome home;
        const auto file = home.folder.getChildFile ("PluginData.rom");
        Monolith::Writer writer;
        writer.open (file, 0x44434241, false);
        expect (writer.addRawData (7, "abc", 3) && writer.addRawData (8, "", 0));

        auto bytes = readRest (*file.createInputStream());
        expectEquals ((int) bytes.getSize(), 27 + 24);
        Crypto::StatefulXOR scrambler { 0x44434241 };
        scrambler.process (bytes.begin() + 4, 23);
        expectEquals (juce::String::toHexString (bytes.getData(), 27, 0),
                      juce::String ("41424344000000000b000000000000000700000000000000616263"));
        expect (juce::ByteOrder::littleEndianInt (bytes.begin() + 27) == scrambler.state);

        beginTest ("a container that is kept gets further chunks");

        juce::Image picture (juce::Image::RGB, 3, 2, true, juce::SoftwareImageType());
        picture.setPixelAt (2, 1, juce::Colours::red);
        writer.open (file, 1, true);
        expect (writer.addImage (7, picture));

        Monolith::Reader reader;
        reader.open (file);
        expect (reader.getImage (7).getPixelAt (2, 1) == juce::Colours::red);
        expectEquals (reader.findRawData (7)->readEntireStreamAsString(), juce::String ("abc"));
        expect (reader.findRawData (8)->isExhausted() && reader.findRawData (9) == nullptr
                    && ! reader.getImage (8).isValid());
    }

    void testDamage()
    {
        beginTest ("a cut container or a wrong length ends the search");

        const ScopedHome home;
        const auto file = home.folder.getChildFile ("PluginData.rom");
        Monolith::Writer writer;
        writer.open (file, 5, false);
        expect (writer.addRawData (1, "first", 5) && writer.addRawData (2, "second", 6));
        const auto whole = readRest (*file.createInputStream());

        Monolith::Reader reader;
        reader.open (file);

        for (size_t size = 1; size < whole.getSize(); ++size)
        {
            file.replaceWithData (whole.getData(), size);
            expect ((reader.findRawData (1) != nullptr) == (size >= 29) && reader.findRawData (2) == nullptr,
                    juce::String (size));
        }

        for (const juce::int64 length : { 0LL, 7LL, -16LL, 1000LL, std::numeric_limits<juce::int64>::max() })
        {
            auto damaged = whole;

            for (int i = 0; i < 8; ++i)
                damaged[8 + i] ^= (char) ((length ^ 13) >> (8 * i));

            file.replaceWithData (damaged.getData(), damaged.getSize());
            expect (reader.findRawData (1) == nullptr && reader.findRawData (2) == nullptr, juce::String (length));
        }
    }

    void testFailures()
    {
        beginTest ("a missing or unreadable sample is named; a full disk or a stop leaves no half chunk");

        const ScopedHome home;
        const auto file = home.folder.getChildFile ("PluginData.rom"), good = writeNoise (home, "good.wav", 150000);
        Monolith::Writer writer;

        const auto pack = [&] (const juce::File& sample)
        {
            writer.open (file, 5, false);
            juce::String error ("untouched");
            return writer.addInstrumentSamples (createSampledProject ({ sample }), error, {}) ? "packed" : error;
        };

        const auto gone = home.folder.getChildFile ("gone.wav"), text = home.createFile ("text.wav");
        expectEquals (pack (gone), "ERROR: MISSING SAMPLE: gone\n(Path: " + gone.getFullPathName() + ")");
        expectEquals (pack (text), "ERROR: MISSING/CORRUPT SAMPLE: text\n(Path: " + text.getFullPathName() + ")");
        expectEquals (pack (good), juce::String ("packed"));

        for (const auto room : { file.getSize() - 1, file.getSize() / 2, (juce::int64) 10 })
        {
            const auto result = (FullDisk (room), pack (good));
            expect (result.startsWith ("untouched: No space left") && file.getSize() == 0, result + juce::String (room));
        }

        writer.shouldStop = [&] { return file.getSize() > 100000; };
        expect (pack (good) != "packed" && file.getSize() == 0);
    }

    void testInfoRecord()
    {
        beginTest ("the info record holds codes and names, and a damaged one changes none of them");

        const ScopedHome home;
        const auto file = home.folder.getChildFile ("PluginInfo.dat");
        VantrelPluginInfo::Data info, loaded;
        info.init ("Echo", "Acme", "ABCD");
        expectEquals (juce::String::toHexString (info.bytes.getData(), (int) info.bytes.getSize(), 0),
                      juce::String ("aaa55aaa4142434441424344040000004563686f0400000041636d6500"));

        const juce::String accented (juce::CharPointer_UTF8 ("\xc3\x89" "cho"));
        info.init (accented, "Acme", "A");
        expect (info.save (file));
        loaded.load (file);
        expect (loaded.pluginName == accented && loaded.companyName == "Acme" && loaded.secondCode == 'A');
        expect (readRest (*loaded.createInputStream()) == info.bytes);

        for (const auto place : { 0, 12, 15, 21, 24 }) // the magic number and the two lengths
        {
            info.init ("Other", "Firm", 1, 2);
            info.bytes[place] = (char) 0xf0;
            info.save (file);
            loaded.load (file);
            expect (loaded.pluginName == accented && loaded.companyName == "Acme" && loaded.firstCode == 'A',
                    juce::String (place));
        }
    }
};

static MonolithTests monolithTests;
