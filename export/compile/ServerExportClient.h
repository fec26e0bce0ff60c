#pragma once

#include "export/compile/APIWrapper.h"
#include "services/BackgroundJobs.h"
#include "services/RMemoryLog.h"

/** Has a plug-in built by the export build service, one at a time: asks for it, waits, and downloads it. Message thread, which
    never waits for the service. */
class ServerExportClient final : private juce::Timer
{
public:
    enum class Phase { idle, waiting, downloading, finished };

    ServerExportClient (const juce::String& user, RMemoryLog&);

    /** Does nothing while another runs. The order's user is this client's. For "windows" nothing is downloaded. */
    void startExportRequest (const juce::File& downloadTarget, GenerateDTO order);
    void cancelExportRequest();

    juce::String apiUrl;
    int statusIntervalMs = 5000;

    Phase phase = Phase::idle;
    bool success = false;
    double progress = 0.0;
    juce::String statusMessage;

private:
    void timerCallback() override;
    void checkExportStatus();
    void startDownload();
    void enter (Phase, const juce::String& status);
    void finish (bool hasSucceeded, const juce::String& status);
    void log (const juce::String& text)    { exportLog.message ("ServerExportClient", text); }

    const juce::String userId;
    RMemoryLog& exportLog;
    StatusDTO about;
    juce::File downloadPath;
    double startTime = 0.0;
    std::shared_ptr<std::atomic<double>> downloaded;
    std::optional<BackgroundJobs> requests; // of the running export
};
