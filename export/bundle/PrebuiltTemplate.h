#pragma once

#include "export/ExportJob.h"

/** The plug-in bundle that comes with the program, to be copied under the project's name; no file when there is none. */
juce::File findPrebuiltVST3Template (PluginType, const ExportPlatform&);

/** Makes the project's plug-in from the prebuilt one, in the output folder and where hosts look for plug-ins. On false
    errorText says why. */
bool exportPrebuiltPlugin (const ExportJob&, juce::String& errorText);
