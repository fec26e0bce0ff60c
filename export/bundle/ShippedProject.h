#pragma once

#include "export/ExportContext.h"

/** A project as customers get it: its pictures and samples named by their file names in the bundle, and no word of the
    author's folders. Any thread. */
struct ShippedProject
{
    /** Works on a copy. The project may be invalid. */
    ShippedProject (const juce::ValueTree& project, PluginType);

    struct File
    {
        juce::File source;
        juce::String name; // in the bundle; no two are alike, whatever their case
    };

    juce::ValueTree tree;
    std::vector<File> pictures, samples; // an effect has no samples
    juce::StringArray missingSamples;    // their paths in the project
};
