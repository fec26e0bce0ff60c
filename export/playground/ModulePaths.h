#pragma once

#include <map>

/** The system knows a module by its path, and may keep it in memory when its last plug-in is gone. A bundle that has been
    exported again since would then be the old one still, so each later version is loaded through a link of its own. */
class ModulePaths
{
public:
    ModulePaths() = default;

    /** Removes the links: the plug-ins must be gone. */
    ~ModulePaths();

    /** The bundle itself the first time, and where no link can be made. */
    juce::File getPathToLoad (const juce::File& bundle);

private:
    juce::File createLink (const juce::File& bundle) const;

    struct Version
    {
        juce::Time modified;
        juce::File path;
    };

    std::map<juce::File, Version> lastLoaded;
    const juce::File linksFolder = juce::File::getSpecialLocation (juce::File::tempDirectory)
                                       .getChildFile ("VantrelPlayground-" + juce::Uuid().toString());

    JUCE_DECLARE_NON_COPYABLE (ModulePaths)
};
