#include "export/ProjectReader.h"

#include "export/bundle/ShippedProject.h"

ProjectReader::ProjectReader (std::shared_ptr<ExportContext> exportContext, std::function<void()> whenRead)
    : Thread ("ExportReader"), context (std::move (exportContext)), onRead (std::move (whenRead))
{
}

ProjectReader::~ProjectReader()    { stopThread (-1); }

void ProjectReader::run()
{
    getShippedProject (*context, [this] { return threadShouldExit(); });

    if (! threadShouldExit())
        onRead();
}
