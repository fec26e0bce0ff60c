#pragma once

#include "export/ExportContext.h"

/** The files that make a copy of the prebuilt bundle the project's own plug-in. Any thread. */

/** Fills the bundle's Contents/Resources. Pictures and samples that can't be found are left out; false, with a text for
    the user, when anything else can't be written. */
bool preparePrebuiltPluginResources (const ExportContext& context, const juce::File& bundle, juce::String& errorText);

/** The text of ExportMetadata.json, from which the plug-in learns who it is. */
juce::String createExportMetadata (const ExportContext& context);

/** The text of moduleinfo.json, which hosts read before they load the plug-in: it must tell them what the plug-in will. */
juce::String createPrebuiltModuleInfo (const juce::String& exportMetadata, PluginType type);

/** For between the quotes of a JSON text. Control characters that JSON has no short form for are left out. */
juce::String escapeJsonString (const juce::String& text);
