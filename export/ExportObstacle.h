#pragma once

#include "export/ExportContext.h"
#include "export/ExportPlatform.h"

/** One sentence on why a chosen platform's plug-in can't be made on this computer; empty when all can. To be asked before
    an older export makes room. */
juce::String findExportObstacle (const ExportContext&, const ExportPlatform&);
