#pragma once

#include "export/ExportContext.h"
#include "export/ExportPlatform.h"
#include "services/RMemoryLog.h"

/** What the steps of an export share while they run on its thread. */
struct ExportJob
{
    void report (const juce::String& text) const
    {
        if (! shouldStop()) // the log may be the next export's by now
            log.message ("Export", text);
    }

    /** These two go into the log as well as under the line that tells of the success. */
    void announce (const juce::String& text) const
    {
        report (text);
        summary.results.add (text);
    }

    void warn (const juce::String& text) const
    {
        report (text.trim());
        summary.warnings.addIfNotAlreadyThere (text.trim());
    }

    const ExportContext& context;
    const ExportPlatform& platform;
    RMemoryLog& log;
    ExportSummary& summary;
    std::function<bool()> shouldStop;
    std::function<void (double fraction)> showProgress {}; // of a long copy; may be empty
};
