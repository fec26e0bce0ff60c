#include "export/playground/PlaygroundEngine.h"
#include "export/playground/PluginExaminer.h"
#include "services/FileUtil.h"
#include "services/TextDecoding.h"
#include "services/XmlText.h"

juce::File PlaygroundEngine::getDefaultScanCacheFile()
{
    const auto folder = FileUtil::getSettingsFolder();
    folder.createDirectory();
    return folder.getChildFile ("playground_vst3_scan.xml");
}

void PlaygroundEngine::loadScanCache()
{
    const auto xml = parseXml (loadText (getDefaultScanCacheFile()));

    if (xml == nullptr)
        return;

    juce::KnownPluginList upsideDown; // each entry that is read or added goes to the top
    upsideDown.recreateFromXml (*xml);
    knownPluginList.clear();

    for (const auto& type : upsideDown.getTypes())
        knownPluginList.addType (type);
}

void PlaygroundEngine::saveScanCache()
{
    const juce::ScopedLock nothingChanges (listLock);

    if (const auto xml = knownPluginList.createXml())
        saveXml (*xml, getDefaultScanCacheFile());
}

juce::StringArray PlaygroundEngine::getFailedFileNames() const
{
    const juce::ScopedLock nothingChanges (listLock);
    return failedFileNames;
}

//==============================================================================
bool PlaygroundEngine::isListed (const juce::File& file) const
{
    const auto type = knownPluginList.getTypeForFile (file.getFullPathName());
    return type != nullptr && type->lastFileModTime == file.getLastModificationTime();
}

bool PlaygroundEngine::examine (const juce::File& file, juce::String& error, const ShouldStop& shouldStop)
{
    const auto found = examinePluginFile (file, examineTimeoutMs, shouldStop);
    error = found.error;

    if (found.wasStopped)
        return false;

    const juce::ScopedLock oneStep (listLock);

    // exported again under another name or company, it is another plug-in
    for (const auto& old : knownPluginList.getTypes())
        if (old.fileOrIdentifier == file.getFullPathName())
            knownPluginList.removeType (old);

    for (int i = found.types.size(); --i >= 0;) // each goes to the top
        knownPluginList.addType (found.types.getReference (i));

    return ! found.types.isEmpty();
}

bool PlaygroundEngine::addPluginFile (const juce::File& file, juce::String& error, const ShouldStop& shouldStop)
{
    const auto isFound = examine (file, error, shouldStop);
    saveScanCache();
    return isFound;
}

void PlaygroundEngine::scanForVST3Plugins (const ShouldStop& shouldStop)
{
    juce::NullCheckedInvocation::invoke (onScanStarted);

    for (const auto& type : knownPluginList.getTypes())
        if (! FileUtil::getFile (type.fileOrIdentifier).exists())
            knownPluginList.removeType (type);

    auto paths = juce::VST3PluginFormat().searchPathsForPlugins (searchPath, true, false);
    paths.removeDuplicates (false);
    paths.sortNatural();

    const auto isStopped = [&] { return shouldStop != nullptr && shouldStop(); };
    juce::StringArray failed;

    for (int left = paths.size(); --left >= 0 && ! isStopped();) // backwards, so that the list comes out in order
    {
        const juce::File file (paths[left]);

        if (juce::String error; ! isListed (file) && ! examine (file, error, shouldStop) && ! isStopped())
            failed.insert (0, file.getFileName());

        if (left > 0)
            juce::NullCheckedInvocation::invoke (onScanProgress, 100 * (paths.size() - left) / paths.size());
    }

    {
        const juce::ScopedLock oneStep (listLock);
        failedFileNames = failed;
    }

    saveScanCache();
    juce::NullCheckedInvocation::invoke (onScanFinished, knownPluginList.getNumTypes());
}
