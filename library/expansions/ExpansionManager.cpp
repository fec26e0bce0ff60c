#include "library/expansions/ExpansionManager.h"

ExpansionManager::~ExpansionManager()
{
    listeners.clear();
}

void ExpansionManager::rescan()
{
    expansions.clear();
    auto folders = expansionsFolder.isDirectory() ? expansionsFolder.findChildFiles (juce::File::findDirectories, false)
                                                  : juce::Array<juce::File>();

    std::sort (folders.begin(), folders.end(), [] (const juce::File& a, const juce::File& b)
    {
        return a.getFullPathName().compareIgnoreCase (b.getFullPathName()) < 0;
    });

    for (const auto& folder : folders)
        if (auto expansion = std::make_unique<Expansion>(); expansion->loadFromFolder (folder))
            expansions.add (std::move (expansion));

    listeners.call (&Listener::expansionListChanged);
}

int ExpansionManager::findExpansion (const juce::String& folderName, const juce::String& uuid, const juce::String& version) const
{
    int found = -1, mostAgreement = 0;

    for (int i = 0; i < expansions.size(); ++i)
    {
        const auto& pack = *expansions[i];
        const auto isInFolder = pack.folder.getFileName() == folderName;

        if (uuid.isNotEmpty() ? pack.uuid != uuid : ! isInFolder)
            continue;

        // a pack and its update have one uuid, and the folders of both depend on which of them came first
        const auto agreement = 1 + (isInFolder ? 1 : 0) + (version.isNotEmpty() && pack.version == version ? 2 : 0);

        if (agreement > mostAgreement)
        {
            found = i;
            mostAgreement = agreement;
        }
    }

    return found;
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
