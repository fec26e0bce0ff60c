#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"
#include "model/instrument/InstrumentParameters.h"
#include "model/instrument/SampleEncryption.h"
#include "services/FileUtil.h"

struct SampleFileTests final : public juce::UnitTest
{
    SampleFileTests() : UnitTest ("Sample files", "model") {}

    void runTest() override
    {
        const juce::TemporaryFile folder;
        folder.getFile().createDirectory();
        const auto source = folder.getFile().getChildFile ("kick.wav");
        juce::MemoryBlock data (1000);
        getRandom().fillBitsRandomly (data.getData(), data.getSize());
        source.replaceWithData (data.getData(), data.getSize());

        beginTest ("an encrypted copy comes back with its key only");
        {
            const auto key = SampleEncryption::getRandomKey();
            expect (key.length() == 16 && key.containsOnly ("ABCDEFGHIJKLMNOPQRSTUVWXYZ") && key != SampleEncryption::getRandomKey());

            expect (SampleEncryption::copyEncryptedSample (source, folder.getFile(), key));
            const auto encrypted = folder.getFile().getChildFile ("kick_enc.renc");
            expectEquals (encrypted.getSize(), (juce::int64) 1008);

            const auto decrypted = SampleEncryption::getTempAudioFile (encrypted, key, ".wav");
            expect (decrypted.getFileName().endsWith ("kick_enc.wav"), decrypted.getFileName());
            expect (decrypted.hasIdenticalContentTo (source));
            decrypted.deleteFile();

            for (const auto* wrongKey : { "WRONG", "" })
            {
                const auto noise = SampleEncryption::getTempAudioFile (encrypted, wrongKey, ".wav");
                expect (noise.existsAsFile() && ! noise.hasIdenticalContentTo (source));
                noise.deleteFile();
            }

            expect (! SampleEncryption::copyEncryptedSample (folder.getFile().getChildFile ("missing.wav"), folder.getFile(), key));
        }

        beginTest ("a sample is found encrypted, copied, in its place or in the library");
        {
            auto tree = createInstrumentState();
            tree.setProperty (IDs::companyName, "Sample File Tests", nullptr);
            InstrumentParameters instrument (tree);
            auto& layer = *instrument.getCurrentPreset()->getLayerParameters (0);
            layer.addSample (source, 60, 0, 127, 0, 127);
            auto& sample = *layer.getSampleParameters (0);

            const auto samples = FileUtil::getPluginAppDataDir ("Sample File Tests", "MyInstrument").getChildFile ("Samples");
            samples.createDirectory();

            sample.setIsEncrypted (true);
            sample.setEncryptionKey ("KEY");
            expect (sample.getSampleAudioFile() == source, "the encrypted copy is missing");

            SampleEncryption::copyEncryptedSample (source, samples, "KEY");
            const auto decrypted = sample.getSampleAudioFile();
            expect (decrypted != source && decrypted.hasIdenticalContentTo (source));
            expect (sample.getSampleAudioFile() == decrypted, "one decrypted file, however often it is asked for");

            sample.setIsEncrypted (false);
            sample.setHasBeenCopied (true);
            expect (sample.getSampleAudioFile() == source, "the copy is missing");
            source.copyFileTo (samples.getChildFile ("kick_cpy.wav"));
            expect (sample.getSampleAudioFile() == samples.getChildFile ("kick_cpy.wav"));
            sample.setHasBeenCopied (false);

            const auto library = juce::File::getSpecialLocation (juce::File::userApplicationDataDirectory)
                                     .getChildFile ("Vantrel/GuiAssets/Samples/Drums");
            library.createDirectory();
            source.copyFileTo (library.getChildFile ("kick.wav"));

            sample.getNode().getParent().getChild (0).setProperty (IDs::sampleFilePath, "C:\\Vantrel\\Samples\\Drums\\kick.wav", nullptr);
            expect (sample.getSampleAudioFile() == library.getChildFile ("kick.wav"), "a path from another system");
        }

        folder.getFile().deleteRecursively();
    }
};

static SampleFileTests sampleFileTests;
