#include "plugin/BundleTrees.h"

#include "services/TreeFiles.h"

juce::ValueTree BundleTrees::getCopy (const juce::File& file)
{
    const juce::ScopedLock oneAtATime (lock);
    const std::pair version { file.getLastModificationTime(), file.getSize() };
    auto& entry = entries[file];

    if (! entry.tree.isValid() || entry.version != version)
        entry = { version, loadValueTree (file) };

    return entry.tree.createCopy();
}
