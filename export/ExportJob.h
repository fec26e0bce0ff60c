#pragma once

#include "export/ExportContext.h"
#include "export/ExportPlatform.h"
#include "services/RMemoryLog.h"

/** What the steps of an export share while they run on its thread. */
struct ExportJob
{
    void report (const juce::String& text) const    { log.message ("Export", text); }

    const ExportContext& context;
    const ExportPlatform& platform;
    RMemoryLog& log;
    std::function<bool()> shouldStop;
};
