#include "export/ExportPlatform.h"

ExportPlatform ExportPlatform::getCurrent()
{
    ExportPlatform platform;
    platform.application = juce::File::getSpecialLocation (juce::File::currentApplicationFile);
    const auto home = juce::File::getSpecialLocation (juce::File::userHomeDirectory);

   #if JUCE_MAC
    platform.isMac = true;
    platform.sharedFolder = juce::File ("/Library/Application Support/Vantrel");
    platform.vst3Folders = { home.getChildFile ("Library/Audio/Plug-Ins/VST3") };
   #elif JUCE_WINDOWS
    platform.isWindows = true;
    platform.vst3Folders = { juce::File ("C:\\Program Files\\Common Files\\VST3") };

    if (const auto local = juce::SystemStats::getEnvironmentVariable ("LOCALAPPDATA", {}); local.isNotEmpty())
        platform.vst3Folders.push_back (juce::File (local).getChildFile ("Programs\\Common\\VST3"));

    for (const auto* name : { "ProgramFiles", "ProgramFiles(x86)", "CommonProgramFiles", "CommonProgramFiles(x86)" })
        platform.protectedFolders.add (juce::SystemStats::getEnvironmentVariable (name, {}).trim());
   #else
    platform.moduleFolder = VANTREL_LINUX_MODULES;
    platform.sharedFolder = juce::File ("/usr/share/vantrel");
    platform.vst3Folders = { home.getChildFile (".vst3") };
   #endif

    return platform;
}
