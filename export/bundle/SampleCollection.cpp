#include "export/bundle/SampleCollection.h"

#include "model/IDs.h"
#include "model/instrument/SampleEncryption.h"
#include "services/FileCopy.h"
#include "services/FileUtil.h"
#include "services/RLog.h"
#include "services/TreeFiles.h"

namespace
{
    std::vector<juce::File> copySamples (const std::vector<SampleParameters*>& samples, const juce::File& folder,
                                         bool encrypt, const juce::String& key)
    {
        std::vector<juce::File> copies;

        for (auto* sample : samples)
        {
            const juce::File source (sample->getFilePath());
            const auto copy = folder.getChildFile (source.getFileNameWithoutExtension()
                                                   + (encrypt ? "_enc.renc" : "_cpy" + source.getFileExtension()));

            if (! (encrypt ? SampleEncryption::copyEncryptedSample (source, folder, key) : replaceWithCopy (source, copy)))
            {
                RLog::log ((encrypt ? "Failed to encrypt: " : "Failed to copy file from ") + source.getFullPathName(),
                           RLog::Level::Error);
                continue;
            }

            sample->setHasBeenCopied (true);
            sample->setIsEncrypted (encrypt);
            sample->setEncryptionKey (encrypt ? key : "none");
            copies.push_back (copy);
        }

        return copies;
    }
}

void copySamplesForExportedPlugin (const std::vector<SampleParameters*>& samples, const juce::ValueTree& project,
                                   const juce::File& destination, bool encrypt, const juce::String& key)
{
    const auto name = project.getChildWithName (IDs::INSTRUMENT)[IDs::instrumentName].toString();
    const auto folder = destination.getChildFile (FileUtil::safePathPart (name + "Samples"));

    destination.getChildFile ("Samples").deleteRecursively();
    folder.createDirectory();
    copySamples (samples, folder, encrypt, key);
}

std::vector<juce::File> getSamplesForExportArchive (const std::vector<SampleParameters*>& samples, bool encrypt,
                                                    const juce::String& key)
{
    const auto folder = juce::File::getSpecialLocation (juce::File::tempDirectory).getChildFile ("PluginSamplesStaging");
    folder.deleteRecursively();
    folder.createDirectory();
    return copySamples (samples, folder, encrypt, key);
}

bool saveVantrelProjectForExportedPlugin (const juce::ValueTree& project, const juce::File& file)
{
    auto copy = project.createCopy();
    copy.getChildWithName (IDs::INSTRUMENT).setProperty (IDs::selectedPresetIndex, 0, nullptr);
    copy.setProperty (IDs::projectIsPublic, false, nullptr);
    return saveValueTree (copy, file);
}
