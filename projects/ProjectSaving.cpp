#include "projects/ProjectSaving.h"

#include "model/IDs.h"
#include "projects/InterfaceAssets.h"
#include "services/TreeFiles.h"

bool saveProjectFile (juce::ValueTree project, const juce::File& file)
{
    return saveValueTree (createSelfContainedCopy (project), file);
}

static void markBelow (juce::ValueTree node)
{
    if (node.hasType (IDs::SAMPLE))
        node.setProperty (IDs::hasBeenCopied, false, nullptr)
            .setProperty (IDs::sampleIsEncrypted, false, nullptr)
            .setProperty (IDs::sampleEncryptionKey, "none", nullptr);

    for (const auto& child : node)
        markBelow (child);
}

void markSamplesAsPlainFiles (juce::ValueTree project)
{
    if (auto instrument = project.getChildWithName (IDs::INSTRUMENT); instrument.isValid())
    {
        instrument.setProperty (IDs::samplesAreEncrypted, false, nullptr);
        markBelow (instrument);
    }
}
