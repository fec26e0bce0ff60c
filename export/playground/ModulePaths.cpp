#include "export/playground/ModulePaths.h"

ModulePaths::~ModulePaths()
{
    constexpr auto followLinks = false;
    linksFolder.deleteRecursively (followLinks);
}

juce::File ModulePaths::getPathToLoad (const juce::File& bundle)
{
    if (! bundle.exists())
        return bundle;

    const auto modified = bundle.getLastModificationTime();
    auto& version = lastLoaded.try_emplace (bundle, Version { modified, bundle }).first->second;

    if (version.modified != modified)
        version = { modified, createLink (bundle) };

    return version.path;
}

juce::File ModulePaths::createLink (const juce::File& bundle) const
{
    const auto folder = linksFolder.getNonexistentChildFile ("version", {}, false);
    const auto link = folder.getChildFile ("./" + bundle.getFileName()); // the module inside is found by this name

    return folder.createDirectory() && bundle.createSymbolicLink (link, false) ? link : bundle;
}
