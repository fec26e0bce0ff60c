#pragma once

#include "export/ExportContext.h"
#include "services/RMemoryLog.h"

/** Sends a finished export to the marketplace; the message tells the user how that went. */
using PublishExport = std::function<bool (const ExportContext&, juce::String& message)>;

/** Finishes an export once the plug-ins stand. The message thread may read how far it is at any time. */
class ResourceExportThread final : public juce::Thread
{
public:
    /** Publishing is off without a function for it. */
    ResourceExportThread (RMemoryLog&, PublishExport);
    ~ResourceExportThread() override;

    void beginResourceExport (std::shared_ptr<ExportContext>);

    juce::String getStatus() const;
    std::atomic<double> progress { 0.0 };
    std::atomic<bool> success { false };

private:
    void run() override;
    void setStatus (const juce::String&);

    RMemoryLog& log;
    const PublishExport publish;
    std::shared_ptr<ExportContext> context;
    juce::CriticalSection statusLock;
    juce::String status;
};
