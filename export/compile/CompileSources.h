#pragma once

#include "export/ExportPlatform.h"

/** The folders that come with the program and that a plug-in is compiled from; no file for one that isn't there. */
struct CompileSources
{
    explicit CompileSources (const ExportPlatform&);

    bool areComplete() const    { return exportTemplate.exists() && framework.exists() && module.exists(); }

    juce::File exportTemplate; // its Source folder goes into the generated project
    juce::File framework;
    juce::File module;         // the rest of the plug-in's code
};
