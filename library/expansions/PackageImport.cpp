#include "library/expansions/ExpansionManager.h"
#include "services/zip/ZipUnpacking.h"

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
    const auto fail = [errorText] (const char* text) -> Expansion*
    {
        if (errorText != nullptr)
            *errorText = text;

        return nullptr;
    };

    if (! package.existsAsFile())
        return fail ("The selected expansion package does not exist.");

    if (expansionsFolder.createDirectory().failed())
        return fail ("Could not create the expansions folder.");

    const auto temporary = juce::File::getSpecialLocation (juce::File::tempDirectory)
                               .getChildFile ("VantrelExpansionImport_" + juce::Uuid().toString());

    if (temporary.createDirectory().failed())
        return fail ("Could not create a temporary import folder.");

    const juce::ScopeGuard leaveNothing { [&] { temporary.deleteRecursively(); } };

    if (! unpackZip (package, temporary))
        return fail ("Could not unpack the expansion package.");

    const auto found = findExpansionFolderIn (temporary);

    if (! found.isDirectory())
        return fail ("The package does not contain a Vantrel expansion.");

    Expansion unpacked;

    if (! unpacked.loadFromFolder (found))
        return fail ("The expansion metadata could not be read.");

    const auto destination = getUniqueExpansionFolder (unpacked.name);

    if (! found.moveFileTo (destination) && ! found.copyDirectoryTo (destination)) // only a copy gets to another disk
    {
        destination.deleteRecursively();
        return fail ("Could not copy the expansion into the expansions folder.");
    }

    rescan();
    const auto index = findExpansion (destination.getFileName(), unpacked.uuid);

    if (index >= 0)
        selectExpansion (index);

    return getExpansion (index);
}
