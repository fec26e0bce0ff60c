#include "export/installer/ResourceExportThread.h"

ResourceExportThread::ResourceExportThread (RMemoryLog& exportLog, PublishExport publishExport)
    : Thread ("ResourceExportThread"), log (exportLog), publish (std::move (publishExport))
{
}

ResourceExportThread::~ResourceExportThread()    { stopThread (-1); }

void ResourceExportThread::beginResourceExport (std::shared_ptr<ExportContext> exportContext)
{
    context = std::move (exportContext);
    startThread();
}

juce::String ResourceExportThread::getStatus() const
{
    const juce::ScopedLock scopedLock { statusLock };
    return status;
}

void ResourceExportThread::setStatus (const juce::String& text)
{
    log.message ("Export", text);
    const juce::ScopedLock scopedLock { statusLock };
    status = text;
}

void ResourceExportThread::run()
{
    if (context->quickExport)
    {
        setStatus ("The test export is not part of this version");
        return;
    }

    context->windowsPackageFile.reset();
    juce::String result ("Installer build complete!"), message;

    if (publish != nullptr && ! threadShouldExit())
    {
        setStatus ("Shipping to CobaltForge...");

        if (! publish (*context, message))
            result = "Installer build complete, but CobaltForge publish failed: " + message;
    }

    setStatus (result); // before the flag, whose reader takes it along
    success = true;
    progress = 1.0;
}
