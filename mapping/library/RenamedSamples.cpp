#include "mapping/library/RenamedSamples.h"

#include "projects/MissingFiles.h"
#include "services/FileUtil.h"
#include "services/RUndoManager.h"

RenamedSamples::RenamedSamples (juce::ValueTree liveProject) : project (std::move (liveProject))
{
    RUndoManager::get()->addChangeListener (this);
}

RenamedSamples::~RenamedSamples()    { RUndoManager::get()->removeChangeListener (this); }

void RenamedSamples::add (const juce::File& oldName, const juce::File& newName)
{
    renamed.emplace_back (oldName, newName);
    relink();
}

void RenamedSamples::relink()
{
    if (renamed.empty())
        return;

    for (const auto& sample : getSampleReferences (project))
    {
        const auto stored = FileUtil::getFile (sample.file.path);
        auto file = stored;

        for (const auto& [oldName, newName] : renamed)
            if ((file == oldName || file.isAChildOf (oldName)) && ! file.existsAsFile())
                file = newName.getFullPathName() + file.getFullPathName().substring (oldName.getFullPathName().length());

        if (file != stored)
            juce::ValueTree (sample.node).setProperty (sample.pathProperty, file.getFullPathName(), nullptr);
    }
}
