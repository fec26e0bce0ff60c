#pragma once

#include "services/web/WebRequest.h"

struct GenerateDTO
{
    juce::String userId, pluginName, companyName, uniqueCode, operatingSystem, pluginType, vst3Data;
};

struct StatusDTO
{
    juce::String userId, pluginName, pluginType, operatingSystem;
};

struct GenerateResult
{
    bool success;
    juce::String message;
};

struct StatusResult
{
    enum Status { ready, inProgress, failed };

    Status status;
    juce::String message;
};

/** The three requests of the export build service. Each waits for its answer, so none is for the message thread. */
struct APIWrapper
{
    GenerateResult tryGenerate (const GenerateDTO&) const;
    StatusResult checkStatus (const StatusDTO&) const;

    /** Replaces the file, but only with a whole result. */
    WebReply tryResult (const StatusDTO&, const juce::File& target,
                        std::function<void (double fraction)> onProgress) const;

    /** An https address, or one of this computer: no other is sent the token. */
    juce::String apiUrl;
    WebRequest::ShouldStop shouldStop;
};
