#pragma once

#include "services/RMemoryLog.h"

/** Has the plug-in built on the export server. Not part of this version: nothing starts a request. */
class ServerExportClient
{
public:
    enum class Phase { idle, waiting, downloading, finished };

    ServerExportClient (const juce::String&, RMemoryLog&) {}

    void cancel() {}

    Phase phase = Phase::idle;
    bool success = false;
    double progress = 0.0;
};
