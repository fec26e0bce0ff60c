#pragma once

#include "export/ExportContext.h"
#include "marketplace/service/CobaltForgeSettings.h"

/** Zips what the export has made, with a manifest, and sends it to the marketplace. Waits for the reply, so never on the
    message thread. The report tells the user how it went, either way; with publishing switched off that is a success. */
bool publishExportToCobaltForge (const ExportContext&, CobaltForgeSettings, juce::String& report, const std::function<bool()>& shouldStop);
