#include "export/ExportDestination.h"

#include "export/container/Monolith.h"
#include "model/IDs.h"
#include "plugin/identity/BundleFileNames.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"

namespace
{

constexpr size_t longestFileName = 235; // bytes; systems allow 255 with the endings

juce::String normaliseWindowsPathForCompare (const juce::String& path)
{
    return path.replaceCharacter ('/', '\\').trimCharactersAtEnd ("\\").toLowerCase();
}

bool isInProtectedFolder (const juce::File& folder, const ExportPlatform& platform)
{
    const auto path = normaliseWindowsPathForCompare (folder.getFullPathName());

    const auto& folders = platform.protectedFolders;

    return std::any_of (folders.begin(), folders.end(), [&path] (const auto& protectedFolder)
    {
        const auto root = normaliseWindowsPathForCompare (protectedFolder);
        return root.isNotEmpty() && (path == root || path.startsWith (root + "\\"));
    });
}

juce::File getDataFolder (const ExportContext& context)
{
    return context.outputDirectory.getChildFile (getExportFileName (context.pluginName) + "_Data");
}

/** What an export puts into the chosen folder, and may replace there. */
std::vector<juce::File> getProducts (const ExportContext& context)
{
    std::vector<const char*> endings { ".vst3", ".rom" };
    std::vector products { getDataFolder (context) };

    if (context.exportMac)
        endings.push_back (".component");

    if (context.exportWindows)
        endings.push_back ("_VST3.zip");

    for (const auto* ending : endings)
        products.push_back (context.outputDirectory.getChildFile (getExportFileName (context.pluginName) + ending));

    return products;
}

/** Hidden files aside: systems leave some of their own. */
bool holdsOnlyContainer (const juce::File& folder)
{
    const auto children = folder.findChildFiles (juce::File::findFilesAndDirectories, false);

    return folder.isDirectory() && std::all_of (children.begin(), children.end(), [] (const auto& child)
    {
        return child.existsAsFile() && (child.isHidden() || child.getFileName() == Monolith::fileName);
    });
}

} // namespace

juce::String getExportFileName (const juce::String& pluginName)
{
    const auto name = FileUtil::safePathPart (pluginName.trim());
    return name.startsWithChar ('.') ? "-" + name.substring (1) : name; // hosts pass over hidden files
}

juce::Array<juce::File> findBundlesOfOtherProjects (const ExportContext& context, const ExportPlatform& platform)
{
    auto folders = platform.vst3Folders;
    folders.insert (folders.begin(), context.outputDirectory);
    juce::Array<juce::File> found;

    for (const auto& folder : folders)
    {
        const auto bundle = folder.getChildFile (getExportFileName (context.pluginName) + ".vst3");

        if (! bundle.exists())
            continue;

        const auto instrument = loadValueTree (bundle.getChildFile ("Contents/Resources")
                                                     .getChildFile (BundleFileNames::instrumentState));

        if (! instrument.isValid() || instrument[IDs::uniqueCode].toString() != context.uniqueCode)
            found.addIfNotAlreadyThere (bundle);
    }

    return found;
}

bool prepareDestinationForExport (const ExportContext& context, const ExportPlatform& platform, RMemoryLog& log,
                                  juce::String& errorText)
{
    const auto& folder = context.outputDirectory;

    if (isInProtectedFolder (folder, platform))
    {
        errorText = "The selected export folder is inside Program Files/Common Files, which Windows usually blocks for "
                    "normal app writes:\n"
                  + folder.getFullPathName()
                  + "\n\nChoose a writable folder such as Desktop/VantrelExports. Vantrel will still create the "
                    "VST3 zip and will auto-install to the DAW VST3 folder when permissions allow.";
        return false;
    }

    if (const auto result = folder.createDirectory(); result.failed())
    {
        errorText = "Could not create destination folder:\n" + folder.getFullPathName() + "\n" + result.getErrorMessage();
        return false;
    }

    if (context.pluginName.trim().isEmpty())
    {
        errorText = "Plugin name is empty. Please enter a plugin name before exporting.";
        return false;
    }

    const auto name = getExportFileName (context.pluginName);

    if (name.getNumBytesAsUTF8() > longestFileName)
    {
        errorText = "The plugin name is too long for a file name. Please enter a shorter one.";
        return false;
    }

    if (const auto data = getDataFolder (context); data.exists() && ! holdsOnlyContainer (data))
    {
        errorText = "The export would replace " + data.getFileName() + ", which holds other files. Nothing was "
                    "deleted. Please choose another plugin name or folder:\n" + data.getFullPathName();
        return false;
    }

    for (const auto& item : getProducts (context))
    {
        if (! removeExistingExportItem (item, item.getFileName(), errorText))
            return false;

        if (item.exists())
            log.message ("Export", "Destination item could not be removed: " + item.getFullPathName());
    }

    return true;
}

void removeUnfinishedExport (const ExportContext& context)
{
    for (const auto& item : getProducts (context))
        if (item != getDataFolder (context) || holdsOnlyContainer (item))
            item.deleteRecursively (false);
}

bool removeExistingExportItem (const juce::File& item, const juce::String& label, juce::String& errorText)
{
    if (item.deleteRecursively (false) || ! item.exists())
        return true;

    errorText = "Destination already contains " + label
              + " and Vantrel could not replace it. Close any DAW/plugin scanner using it, "
                "delete it manually, or choose a different plugin name/folder:\n" + item.getFullPathName();
    return false;
}
