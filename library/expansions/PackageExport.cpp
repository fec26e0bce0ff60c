#include "library/expansions/ExpansionManager.h"
#include "library/expansions/PackageFiles.h"
#include "services/FileReplacement.h"
#include "services/JsonText.h"

static juce::Array<juce::File> findSorted (const juce::File& folder, int what)
{
    auto found = folder.findChildFiles (what, false);

    std::sort (found.begin(), found.end(), [] (const juce::File& a, const juce::File& b)
    {
        return a.getFullPathName().compareIgnoreCase (b.getFullPathName()) < 0;
    });

    return found;
}

bool ExpansionManager::addDirectoryToZip (PackageFiles& package, const juce::File& base, const juce::File& current,
                                          const juce::String& rootName)
{
    for (const auto& file : findSorted (current, juce::File::findFiles))
    {
        if (file.isSymbolicLink())
            return false;

        package.add (file, rootName + "/" + file.getRelativePathFrom (base).replaceCharacter ('\\', '/'));
    }

    for (const auto& folder : findSorted (current, juce::File::findDirectories))
        if (folder.isSymbolicLink() || ! addDirectoryToZip (package, base, folder, rootName))
            return false;

    return true;
}

static bool hasLargerFile (const juce::File& folder, juce::int64 size)
{
    const auto files = folder.findChildFiles (juce::File::findFiles, true, "*", juce::File::FollowSymlinks::no);
    return std::any_of (files.begin(), files.end(), [size] (const auto& file) { return file.getSize() > size; });
}

void ExpansionManager::writeCobaltForgeMetadataSidecar (const Expansion& pack, const juce::File& package)
{
    const auto pluginProductId = pack.metadata["compatiblePluginProductId"].toString();

    const auto listing = createObject ({
        { "title",             pack.name },
        { "source_product_id", sanitisePackageRootName (pack.name).toLowerCase() },
        { "product_type",      "expansions" },
        { "short_description", pack.description.substring (0, 140) },
        { "description",       pack.description },
        { "price",             0.0 },
        { "version",           pack.version },
        { "compatibility",     createObject ({ { "vantrel_plugin_id",            pack.compatiblePluginId },
                                               { "cobaltforge_product_id",       pluginProductId } }) },
        { "vantrel_expansion", createObject ({ { "compatible_plugin_id",         pack.compatiblePluginId },
                                               { "compatible_plugin_product_id", pluginProductId },
                                               { "expansion_uuid",               pack.uuid },
                                               { "package_format",               "vnexp" } }) },
        { "tags",              juce::Array<juce::var> { "vantrel", "expansion" } } });

    const auto text = juce::JSON::toString (listing, true);
    const auto path = package.getFullPathName().upToLastOccurrenceOf (".", false, false); // "~Pads" is no home folder

    replaceFile (path + ".cobaltforge.json", [&] (auto& stream)
    {
        return stream.write (text.toRawUTF8(), text.getNumBytesAsUTF8());
    });
}

bool ExpansionManager::exportExpansionPackage (int index, const juce::File& target, juce::String* errorText) const
{
    if (const auto* pack = getExpansion (index))
        return writePackage (*pack, target, errorText);

    if (errorText != nullptr)
        *errorText = "No expansion is selected.";

    return false;
}

bool ExpansionManager::writePackage (const Expansion& pack, const juce::File& target, juce::String* errorText, double* progress,
                                     const std::function<bool()>& shouldStop)
{
    const auto fail = [errorText] (const char* text)
    {
        if (errorText != nullptr)
            *errorText = text;

        return false;
    };

    if (! pack.folder.isDirectory())
        return fail ("The selected expansion folder is missing.");

    if (! pack.folder.getChildFile ("expansion.xml").existsAsFile())
        return fail ("The selected expansion is missing expansion.xml.");

    const auto* const tooLarge = "An expansion package holds up to 4 GB, and this one would be larger.";

    if (hasLargerFile (pack.folder, vantrel::ZipBuilder::largestSize)) // of smaller ones nobody knows yet how small they get
        return fail (tooLarge);

    const auto package = target.hasFileExtension ("vnexp;zip") ? target : target.withFileExtension (".vnexp");
    package.getParentDirectory().createDirectory();

    PackageFiles files (pack, shouldStop);
    const auto* const notWritten = "Could not write the expansion package.";

    if (! addDirectoryToZip (files, pack.folder, pack.folder, sanitisePackageRootName (pack.name)))
        return fail (notWritten);

    const auto* problem = "Could not create the expansion package file.";

    const auto write = [&] (juce::OutputStream& stream)
    {
        const auto isWritten = files.zip.writeToStream (stream, progress, shouldStop);
        problem = isWritten && package.exists()                           ? "Could not overwrite the existing expansion package."
                : stream.getPosition() > vantrel::ZipBuilder::largestSize ? tooLarge
                                                                          : notWritten;
        return isWritten;
    };

    if (! replaceFile (package, write))
        return fail (problem);

    writeCobaltForgeMetadataSidecar (pack, package);
    return true;
}
