#pragma once

/** The paths in a pack's presets and skin are those of the machine that it was made on. */
enum class PackPaths
{
    replace,            // each one whose file the pack has
    replaceOrEmpty,     // and none is left that names a file elsewhere, which might be anything of the user's
    replaceMissing      // only those that name no file now
};

/** Points the paths of pictures and samples, in the node and below, to the files of their names in the folder. */
void pointFilesTo (const juce::File& folder, juce::ValueTree node, PackPaths);

/** The properties that name a picture or a sample. */
const std::vector<juce::Identifier>& getFilePathProperties();
