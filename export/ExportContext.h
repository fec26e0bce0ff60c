#pragma once

#include "model/instrument/InstrumentParameters.h"

enum class PluginType : juce::int32
{
    instrument,
    effect
};

/** What one export works on: copies of its own, which nobody else changes meanwhile. */
struct ExportContext
{
    std::unique_ptr<InstrumentParameters> instrumentParameters; // of the project's INSTRUMENT node; may be null
    std::unique_ptr<juce::TemporaryFile> windowsPackageFile;
    juce::ValueTree projectState;
    juce::File outputDirectory;
    juce::String companyName, pluginName, uniqueCode;
    juce::Image screenshot; // of the designed interface; may be invalid
    bool exportMac = true, exportWindows = true;
    bool quickExport = true; // only the container file, for a test
    PluginType pluginType = PluginType::instrument;
};
