#pragma once

#include "export/ExportJob.h"
#include "export/bundle/ShippedProject.h"

/** The files that make a copy of the prebuilt bundle the project's own plug-in. Any thread. */

/** Fills the bundle's Contents/Resources. Pictures and samples that can't be found are left out; false, with a text for
    the user, when anything else can't be written. */
bool preparePrebuiltPluginResources (const ExportContext& context, const juce::File& bundle, juce::String& errorText);

/** The same as a step of an export: it can be stopped, and tells the user of missing samples. */
bool writeProjectIntoBundle (const ExportJob&, const juce::File& bundle, juce::String& errorText);

/** The part of it that a compiled plug-in's project gets too: the three trees, and the pictures in Assets. */
bool writeStateAndPictures (const ShippedProject&, const juce::File& folder, juce::String& errorText,
                            const std::function<bool()>& shouldStop);

/** The text of ExportMetadata.json, from which the plug-in learns who it is. */
juce::String createExportMetadata (const ExportContext& context);

/** The text of moduleinfo.json, which hosts read before they load the plug-in: it must tell them what the plug-in will. */
juce::String createPrebuiltModuleInfo (const juce::String& exportMetadata, PluginType type);
