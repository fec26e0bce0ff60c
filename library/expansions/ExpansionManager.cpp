#include "library/expansions/ExpansionManager.h"

ExpansionManager::~ExpansionManager()
{
    listeners.clear();
}

void ExpansionManager::rescan()
{
    expansions.clear();

    if (! expansionsFolder.isDirectory())
        return;

    auto folders = expansionsFolder.findChildFiles (juce::File::findDirectories, false);

    std::sort (folders.begin(), folders.end(), [] (const juce::File& a, const juce::File& b)
    {
        return a.getFullPathName().compareIgnoreCase (b.getFullPathName()) < 0;
    });

    for (const auto& folder : folders)
        if (auto expansion = std::make_unique<Expansion>(); expansion->loadFromFolder (folder))
            expansions.add (std::move (expansion));

    listeners.call (&Listener::expansionListChanged);
}

int ExpansionManager::findExpansion (const juce::String& folderName, const juce::String& uuid) const
{
    // the folder first: a pack and its update have one uuid
    for (int i = 0; i < expansions.size(); ++i)
        if (expansions[i]->folder.getFileName() == folderName && (uuid.isEmpty() || expansions[i]->uuid == uuid))
            return i;

    for (int i = 0; i < expansions.size(); ++i)
        if (uuid.isNotEmpty() && expansions[i]->uuid == uuid)
            return i;

    return -1;
}

Expansion* ExpansionManager::createExpansion (const juce::String& name, const juce::String& author, const juce::String& version,
                                              const juce::String& description, const juce::String& pluginId,
                                              const juce::String& productId, const juce::String& marketplaceUrl)
{
    expansionsFolder.createDirectory();
    const auto folder = Expansion::createExpansionFolder (expansionsFolder, name, author, version, description,
                                                          pluginId, productId, marketplaceUrl);

    auto created = std::make_unique<Expansion>();

    if (! created->loadFromFolder (folder))
        return nullptr;

    auto* expansion = expansions.add (std::move (created));
    listeners.call (&Listener::expansionListChanged);
    return expansion;
}

bool ExpansionManager::deleteExpansion (int index)
{
    const auto* expansion = getExpansion (index);

    if (expansion == nullptr || expansion->folder.getParentDirectory() != expansionsFolder)
        return false;

    const auto folder = expansion->folder;
    expansions.remove (index);
    selectedIndex = juce::jmin (selectedIndex, expansions.size() - 1);

    listeners.call (&Listener::expansionListChanged);
    return folder.deleteRecursively();
}

void ExpansionManager::selectExpansion (int index)
{
    selectedIndex = index;

    if (getExpansion (index) != nullptr)
        listeners.call (&Listener::expansionLoaded, index);
}
