/*
 * Finds the folders a plug-in is compiled from. Of the places the platform names for each, the
 * first that holds a telltale file wins; without one, the result is a File that doesn't exist.
 */
#include "export/compile/CompileSources.h"

static juce::File findFolderWith (const juce::String& file, const std::vector<juce::File>& folders)
{
    for (const auto& folder : folders)
        if (folder.getChildFile (file).existsAsFile())
            return folder;

    return {};
}

CompileSources::CompileSources (const ExportPlatform& platform)
    : exportTemplate (findFolderWith ("Source/PluginProcessor.cpp", platform.findInstalled ("ExportTemplate"))),
      framework (findFolderWith ("CMakeLists.txt", platform.findInstalled ("Modules/JUCE"))),
      module (findFolderWith ("CMakeLists.txt", platform.findInstalled ("VantrelModule")))
{
}
