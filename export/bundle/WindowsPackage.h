#pragma once

#include "export/ExportJob.h"

/** Writes the Windows plug-in as a zip into the file. Not part of this version: false. */
bool exportWindowsVST3Plugin (const ExportJob&, const juce::File& zip);
