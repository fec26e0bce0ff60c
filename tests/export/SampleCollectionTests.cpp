#include "export/bundle/SampleCollection.h"
#include "model/instrument/SampleEncryption.h"
#include "services/TreeFiles.h"
#include "tests/support/TestInstrument.h"

class SampleCollectionTests final : public juce::UnitTest
{
public:
    SampleCollectionTests() : UnitTest ("Samples for an exported plug-in", "export") {}

    void runTest() override
    {
        TestInstrument instrument;
        instrument.tree.setProperty (IDs::instrumentName, "Pads", nullptr);
        const auto kick = instrument.writeFile ("kick.wav", TestInstrument::makeSine (440.0, 44100.0, 100), 44100.0);
        const auto gone = instrument.folder.getChildFile ("gone.wav");
        SampleParameters missing (instrument.addSample (gone)), found (instrument.addSample (kick));
        const std::vector<SampleParameters*> samples { &missing, &found };

        juce::ValueTree project { IDs::VANTREL_STATE };
        project.appendChild (instrument.tree, nullptr);

        beginTest ("plain copies replace those of an older export; a missing sample stays as it is");

        const auto older = instrument.folder.getChildFile ("Samples/old.wav");
        older.create();
        copySamplesForExportedPlugin (samples, project, instrument.folder, false, "key");
        expect (instrument.folder.getChildFile ("PadsSamples/kick_cpy.wav").hasIdenticalContentTo (kick));
        expect (! older.exists());
        expect (found.getNode()[IDs::hasBeenCopied] && ! missing.getNode()[IDs::hasBeenCopied]);
        expectEquals (found.getEncryptionKey(), juce::String ("none"));

        beginTest ("the archive holds only what could be encrypted this time");

        getSamplesForExportArchive (samples, false, {});
        const auto copies = getSamplesForExportArchive (samples, true, "ABCDEFGHIJKLMNOP");
        expectEquals ((int) copies.size(), 1);
        expectEquals (copies[0].getParentDirectory().getNumberOfChildFiles (juce::File::findFiles), 1);
        expect (found.isEncrypted() && ! missing.isEncrypted());

        const auto decrypted = SampleEncryption::getTempAudioFile (copies[0], found.getEncryptionKey(), ".wav");
        juce::MemoryBlock original, content;
        expect (kick.loadFileAsData (original) && decrypted.loadFileAsData (content) && content.getSize() >= original.getSize());
        content.setSize (original.getSize());
        expect (content == original);
        decrypted.deleteFile();

        beginTest ("a plug-in's project starts at its first preset, the open one stays where it is");

        instrument.tree.setProperty (IDs::selectedPresetIndex, 3, nullptr);
        const auto file = instrument.folder.getChildFile ("Pads.vntrl");
        expect (saveVantrelProjectForExportedPlugin (project, file));
        expectEquals ((int) loadValueTree (file).getChildWithName (IDs::INSTRUMENT)[IDs::selectedPresetIndex], 0);
        expectEquals ((int) instrument.tree[IDs::selectedPresetIndex], 3);
    }
};

static SampleCollectionTests sampleCollectionTests;
