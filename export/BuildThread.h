#pragma once

#include "export/ExportJob.h"

enum class ExportState
{
    idle,
    settings,   // the user is being asked
    armed,      // the destination is ready
    building,
    resources,  // the plug-ins stand; the rest is being written
    finished,
    failed
};

/** Builds the plug-ins of an export: for Windows first, then a copy of the prebuilt one, and where there is none, from
    source code. */
class BuildThread final : public juce::Thread
{
public:
    struct Report
    {
        ExportState state;      // resources: everything is built
        juce::String status;    // for the user; empty leaves the last one
        double progress = 0.0;
    };

    /** Reports come on this thread, or one that it has started. */
    BuildThread (std::shared_ptr<ExportContext>, const ExportPlatform&, RMemoryLog&,
                 std::function<void (const Report&)> onReport);
    ~BuildThread() override;

private:
    void run() override;
    bool buildPlugins();
    bool packWindowsPlugin();
    bool buildNativePlugin();
    bool buildFromSource();
    void reportFailure (const juce::String& error);

    const std::shared_ptr<ExportContext> context;
    const ExportPlatform platform;
    const std::function<void (const Report&)> report;
    const ExportJob job;
};
