#pragma once

#include "export/ExportContext.h"

/** What the project looks like; the user may still choose the other type. */
PluginType findPluginType (const juce::ValueTree& project);
