#include "export/ExportObstacle.h"

#include "export/bundle/PrebuiltTemplate.h"
#include "export/bundle/WindowsPackage.h"
#include "export/compile/CompileSources.h"

namespace
{
    bool canBeStarted (const juce::String& program, const ExportPlatform& platform)
    {
        if (juce::File::isAbsolutePath (program))
            return juce::File (program).existsAsFile();

        const auto searchPath = juce::SystemStats::getEnvironmentVariable ("PATH", {});

        for (const auto& folder : juce::StringArray::fromTokens (searchPath, platform.isWindows ? ";" : ":", {}))
            if (juce::File::isAbsolutePath (folder)
                 && juce::File (folder).getChildFile (program + (platform.isWindows ? ".exe" : "")).exists())
                return true;

        return false;
    }

    juce::String findCompileObstacle (const juce::String& missingPlugin, const ExportPlatform& platform)
    {
        if (! CompileSources (platform).areComplete())
            return missingPlugin + ", nor are the sources to compile one: please install Vantrel again.";

        if (! canBeStarted (platform.cmake, platform))
            return missingPlugin + ", and compiling one needs CMake, which was not found.";

        return {};
    }
}

juce::String findExportObstacle (const ExportContext& context, const ExportPlatform& platform)
{
    const auto isMissing = [&] (const juce::String& system)
    {
        return "The prebuilt " + system + (context.pluginType == PluginType::effect ? " effect" : " instrument")
             + " is not installed";
    };

    if (context.exportWindows && findWindowsShell (context.pluginType, platform) == juce::File())
    {
        if (! platform.isWindows)
            return noWindowsShellText;

        if (const auto obstacle = findCompileObstacle (isMissing ("Windows"), platform); obstacle.isNotEmpty())
            return obstacle;
    }

    if (context.exportMac && findPrebuiltVST3Template (context.pluginType, platform) == juce::File())
        return platform.isWindows ? isMissing ("macOS") + ", and only a Mac can compile one."
                                  : findCompileObstacle (isMissing (platform.getBundleSystem()), platform);

    return {};
}
