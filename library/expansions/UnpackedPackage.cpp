#include "library/expansions/UnpackedPackage.h"

#include "library/expansions/ExpansionManager.h"
#include "services/zip/ZipUnpacking.h"

namespace
{
    constexpr auto unpackingFolders = ".import-";

    /** A crash leaves them. Another instance may be at work on a young one. */
    void removeOldRemains (const juce::File& expansionsFolder)
    {
        const auto yesterday = juce::Time::getCurrentTime() - juce::RelativeTime::days (1);

        const auto pattern = juce::String (unpackingFolders) + "*";

        for (const auto& folder : expansionsFolder.findChildFiles (juce::File::findDirectories, false, pattern))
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
