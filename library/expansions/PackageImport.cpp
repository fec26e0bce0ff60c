#include "library/expansions/ExpansionManager.h"
#include "library/expansions/UnpackedPackage.h"

juce::String ExpansionManager::sanitisePackageRootName (const juce::String& name)
{
    return Expansion::getSafeFileName (name.trim());
}

juce::File ExpansionManager::getUniqueExpansionFolder (const juce::String& name) const
{
    return Expansion::getFreeFolder (expansionsFolder, name.trim());
}

juce::File ExpansionManager::findExpansionFolderIn (const juce::File& folder)
{
    auto candidates = folder.findChildFiles (juce::File::findDirectories, false);
    candidates.insert (0, folder);

    for (const auto& candidate : candidates)
        if (candidate.getChildFile ("expansion.xml").existsAsFile())
            return candidate;

    return {};
}

Expansion* ExpansionManager::importExpansionPackage (const juce::File& package, juce::String* errorText)
{
    return install (UnpackedPackage (package, expansionsFolder), errorText);
}

Expansion* ExpansionManager::install (const UnpackedPackage& package, juce::String* errorText)
{
    const auto fail = [errorText] (const juce::String& text) -> Expansion*
    {
        if (errorText != nullptr)
            *errorText = text;

        return nullptr;
    };

    if (package.error.isNotEmpty())
        return fail (package.error);

    Expansion unpacked;

    if (! unpacked.loadFromFolder (package.pack))
        return fail ("The expansion metadata could not be read.");

    const auto destination = getUniqueExpansionFolder (unpacked.name);

    if (! package.pack.moveFileTo (destination))
        return fail ("Could not copy the expansion into the expansions folder.");

    rescan();
    const auto index = findExpansion (destination.getFileName(), unpacked.uuid);

    if (index >= 0)
        selectExpansion (index);

    return getExpansion (index);
}
