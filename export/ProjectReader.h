#pragma once

#include "export/ExportContext.h"

/** Finds out what an export will ship, before anything makes room for it. That reads every file. */
class ProjectReader final : public juce::Thread
{
public:
    /** onRead is called on this thread, unless it was stopped. */
    ProjectReader (std::shared_ptr<ExportContext>, std::function<void()> onRead);
    ~ProjectReader() override;

private:
    void run() override;

    const std::shared_ptr<ExportContext> context;
    const std::function<void()> onRead;
};
