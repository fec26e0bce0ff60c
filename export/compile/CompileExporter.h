#pragma once

#include "export/ExportContext.h"

/** Builds the plug-in from its source code, for projects that the prebuilt one can't serve. Not part of this version:
    every export fails, and lastError says why. */
class CompileExporter
{
public:
    struct ExportConfig
    {
        juce::String pluginName, companyName, manufacturerCode, pluginCode, vst3Category;
        bool isSynth = false;
        juce::File outputDirectory;
        juce::ValueTree projectState;
    };

    bool exportPlugin (const ExportConfig&);

    std::function<void (float fraction, const juce::String& status)> progressCallback; // on any thread
    juce::String lastError, exportWarnings;
};
