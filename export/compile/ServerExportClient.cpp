#include "export/compile/ServerExportClient.h"

constexpr double usualBuildMs = 120000.0;
constexpr int downloadIntervalMs = 1000;

ServerExportClient::ServerExportClient (const juce::String& user, RMemoryLog& memoryLog)
    : userId (user.removeCharacters ("@.")), exportLog (memoryLog)
{
}

void ServerExportClient::startExportRequest (const juce::File& downloadTarget, GenerateDTO order)
{
    if (phase == Phase::waiting || phase == Phase::downloading)
        return;

    order.userId = userId;
    about = { userId, order.pluginName, order.pluginType, order.operatingSystem };
    downloadPath = downloadTarget;
    success = false;
    progress = 0.0;
    startTime = juce::Time::getMillisecondCounterHiRes();
    enter (Phase::waiting, "Export request sent to server");
    log ("Export user ID is: " + userId);

    const auto ask = [address = apiUrl, order] (const auto& shouldStop)
    {
        return APIWrapper { address, shouldStop }.tryGenerate (order);
    };

    requests.emplace().start ("Build service", ask, [this] (const GenerateResult& result)
    {
        if (! result.success)
        {
            finish (false, "Export failed: " + result.message);
        }
        else if (about.operatingSystem == "windows")
        {
            finish (true, "Export finished successfully");
        }
        else
        {
            enter (Phase::waiting, "Waiting for server export");
            startTimer (statusIntervalMs);
        }
    });
}

void ServerExportClient::cancelExportRequest()
{
    stopTimer();
    requests.reset();

    if (std::exchange (phase, Phase::idle) != Phase::idle)
        log ("Export cancelled");
}

void ServerExportClient::timerCallback()
{
    if (phase == Phase::downloading)
        progress = *downloaded;
    else
        checkExportStatus();
}

void ServerExportClient::checkExportStatus()
{
    stopTimer(); // one question at a time

    const auto ask = [address = apiUrl, order = about] (const auto& shouldStop)
    {
        return APIWrapper { address, shouldStop }.checkStatus (order);
    };

    requests->start ("Build service", ask, [this] (const StatusResult& result)
    {
        if (result.status == StatusResult::failed)
        {
            finish (false, "Export failed: " + result.message);
        }
        else if (result.status == StatusResult::ready)
        {
            startDownload();
        }
        else
        {
            progress = juce::jmin (1.0, (juce::Time::getMillisecondCounterHiRes() - startTime) / usualBuildMs);
            startTimer (statusIntervalMs);
        }
    });
}

void ServerExportClient::startDownload()
{
    enter (Phase::downloading, "Downloading started");
    log ("Donwload path: " + downloadPath.getFullPathName());
    progress = 0.0;
    downloaded = std::make_shared<std::atomic<double>> (0.0);
    startTimer (downloadIntervalMs);

    const auto download = [address = apiUrl, order = about, target = downloadPath, done = downloaded] (const auto& shouldStop)
    {
        return APIWrapper { address, shouldStop }.tryResult (order, target,
                                                             [done] (double fraction) { *done = fraction; });
    };

    requests->start ("Build service", download, [this] (const WebReply& reply)
    {
        progress = reply.isGood() ? 1.0 : 0.0;

        finish (reply.isGood(), reply.isGood()        ? "Downloading finished"
                              : ! reply.wasAnswered() ? "Download failed"
                                                      : "Download failed with status: " + juce::String (reply.status));
    });
}

void ServerExportClient::enter (Phase newPhase, const juce::String& status)
{
    phase = newPhase;
    statusMessage = status;
    log (status);
}

void ServerExportClient::finish (bool hasSucceeded, const juce::String& status)
{
    stopTimer();
    success = hasSucceeded;
    enter (Phase::finished, status);
}
