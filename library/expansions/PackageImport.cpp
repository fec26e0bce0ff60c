#include "library/expansions/ExpansionManager.h"
#include "library/expansions/UnpackedPackage.h"
#include "services/zip/ZipUnpacking.h"

namespace
{
    constexpr auto unpackingFolders = ".import-";

    /** A crash leaves them. Another instance may be at work on a young one. */
    void removeOldRemains (const juce::File& expansionsFolder)
    {
        const auto yesterday = juce::Time::getCurrentTime() - juce::RelativeTime::days (1);

        for (const auto& folder : expansionsFolder.findChildFiles (juce::File::findDirectories, false, juce::String (unpackingFolders) + "*"))
            if (folder.getLastModificationTime() < yesterday)
                folder.deleteRecursively();
    }
}

UnpackedPackage::UnpackedPackage (const juce::File& package, const juce::File& expansionsFolder, const std::function<bool()>& shouldStop)
    : folder (expansionsFolder.getChildFile (unpackingFolders + juce::Uuid().toString()))
{
    if (! package.existsAsFile())
    {
        error = "The selected expansion package does not exist.";
        return;
    }

    if (expansionsFolder.createDirectory().failed())
    {
        error = "Could not create the expansions folder.";
        return;
    }

    removeOldRemains (expansionsFolder);
    const auto content = folder.getChildFile ("pack"); // one folder deeper than packs are looked for

    if (content.createDirectory().failed())
        error = "Could not create a temporary import folder.";
    else if (! unpackZip (package, content, shouldStop))
        error = juce::String ("Could not unpack the expansion package.")
              + (isZipTooLarge (package, content) ? " There is no space left on the disk." : "");
    else if (pack = ExpansionManager::findExpansionFolderIn (content); ! pack.isDirectory())
        error = "The package does not contain a Vantrel expansion.";
}

UnpackedPackage::~UnpackedPackage()    { folder.deleteRecursively(); }

//==============================================================================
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
