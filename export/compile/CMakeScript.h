#pragma once

#include "export/compile/CompileExporter.h"
#include "export/compile/CompileSources.h"

/** A name that CMake takes for a target, and every system for a file. The bundle gets the real one afterwards. */
juce::String getCMakeTargetName (const juce::String& pluginName);

/** The generated project's CMakeLists.txt. No name or path can mean anything to CMake but itself. */
juce::String createCMakeScript (const CompileExporter::ExportConfig&, const CompileSources&, const ExportPlatform&);
