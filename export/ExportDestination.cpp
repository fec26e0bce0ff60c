#include "export/ExportDestination.h"

#include "services/FileUtil.h"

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

} // namespace

juce::String getExportFileName (const juce::String& pluginName)
{
    const auto name = FileUtil::safePathPart (pluginName.trim());
    return name.startsWithChar ('.') ? "-" + name.substring (1) : name; // hosts pass over hidden files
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

    juce::StringArray items { name + ".vst3", name + "_Data", name + ".rom" };

    if (context.exportMac)
        items.add (name + ".component");

    if (context.exportWindows)
        items.add (name + "_VST3.zip");

    for (const auto& item : items)
    {
        const auto file = folder.getChildFile (item);

        if (! removeExistingExportItem (file, item, errorText))
            return false;

        if (file.exists())
            log.message ("Export", "Destination item could not be removed: " + file.getFullPathName());
    }

    return true;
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
