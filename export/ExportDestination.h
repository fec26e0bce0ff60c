#pragma once

#include "export/ExportJob.h"

/** The plug-in's name as the first part of its files' names. */
juce::String getExportFileName (const juce::String& pluginName);

/** Makes the chosen folder ready: creates it and removes what an earlier export of the same plug-in left there. */
bool prepareDestinationForExport (const ExportContext&, const ExportPlatform&, RMemoryLog&, juce::String& errorText);

/** Deletes a file, or a folder with all that is in it; links are not followed. True when nothing is there any more. */
bool removeExistingExportItem (const juce::File& item, const juce::String& label, juce::String& errorText);
