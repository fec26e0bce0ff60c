#pragma once

// The generated project gives the plug-in a name, codes and a version for the compiler. Its VST3 client forgets them and asks
// the bundle, as the prebuilt one does, so that hosts take the two for one plug-in.

#undef JucePlugin_Name
#undef JucePlugin_Manufacturer
#undef JucePlugin_ManufacturerCode
#undef JucePlugin_PluginCode
#undef JucePlugin_VersionString
#define JucePlugin_VersionString VANTREL_VERSION

#include "plugin/vst3/ClientIdentity.h"
