#pragma once

#include "export/ExportContext.h"

/** What was stored, else what the project looks like; the user may still choose the other type. */
PluginType findPluginType (const juce::ValueTree& project);

/** Names and type decide which plug-in songs look for, so the next export offers what the user has confirmed. */
void storePluginIdentity (const ExportContext&, juce::ValueTree project);
