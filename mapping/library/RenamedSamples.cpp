#include "mapping/library/RenamedSamples.h"

#include "projects/MissingFiles.h"
#include "services/FileUtil.h"

void relinkRenamedSamples (const juce::ValueTree& project, const juce::File& oldName, const juce::File& newName)
{
    std::vector<FileReference> moved;
    std::vector<juce::File> newFiles;

    for (const auto& sample : getSampleReferences (project))
    {
        if (const auto file = FileUtil::getFile (sample.file.path); file == oldName || file.isAChildOf (oldName))
        {
            moved.push_back (sample);
            newFiles.emplace_back (newName.getFullPathName() + file.getFullPathName().substring (oldName.getFullPathName().length()));
        }
    }

    if (! moved.empty())
        relinkFiles (moved, newFiles, "Relink Samples");
}
