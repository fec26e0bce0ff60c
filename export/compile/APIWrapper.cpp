#include "export/compile/APIWrapper.h"

#include "marketplace/service/CredentialStore.h"
#include "services/FileReplacement.h"
#include "services/JsonText.h"

namespace
{
    WebRequest createRequest (const juce::String& apiUrl, const char* name, const juce::NamedValueSet& members)
    {
        const auto base = apiUrl.trim().trimCharactersAtEnd ("/");
        const auto body = juce::JSON::toString (createObject (members), true);
        const auto token = CredentialStore::get (CredentialStore::buildServiceToken).read().removeCharacters ("\r\n");

        return { .url = juce::URL (base + "/api/v1/file/" + name).withPOSTData (body),
                 .headers = "Authorization: Bearer " + token + "\r\nContent-Type: application/json; charset=utf-8\r\n",
                 .timeoutMs = 10000,
                 .holdsSecret = true };
    }

    juce::NamedValueSet describe (const StatusDTO& about)
    {
        return { { "UserId", about.userId }, { "PluginName", about.pluginName }, { "PluginType", about.pluginType },
                 { "OperatingSystem", about.operatingSystem } };
    }

    juce::String describeNoConnection (const char* during, const WebReply& reply)
    {
        return "Failed to establish connection to the server during " + juce::String (during) + ", HTTP code: "
             + juce::String (reply.status);
    }
}

GenerateResult APIWrapper::tryGenerate (const GenerateDTO& order) const
{
    const auto reply = createRequest (apiUrl, "generate", { { "PluginName", order.pluginName },
                                                            { "CompanyName", order.companyName },
                                                            { "UniqueCode", order.uniqueCode },
                                                            { "UserId", order.userId },
                                                            { "PluginType", order.pluginType },
                                                            { "OperatingSystem", order.operatingSystem },
                                                            { "VantrelVersion", VANTREL_VERSION },
                                                            { "Vst3Data", order.vst3Data } }).send (shouldStop);
    const auto json = reply.getJson();
    const auto status = getObjectString (json, { "status" });
    const auto message = getFirstMember (json, { "message" });

    if (! reply.wasAnswered())    return { false, describeNoConnection ("plugin generation", reply) };
    if (status.isEmpty())         return { false, {} };
    if (status == "update")       return { false, "Vantrel version is too old" };

    if (order.operatingSystem == "windows")
    {
        if (status == "done")           return { true, "Successfully published for Windows" };
        if (status == "in progress")    return { false, "Already exported with this product name" };
        if (status == "error")          return { false, message.isVoid() ? "Malformed response: " + reply.getText()
                                                                         : "Server side error: " + message.toString() };
    }
    else
    {
        if (status == "received")       return { true, "Mac export initiated" };
        if (status == "rejected")       return { false, "Vantrel formally screwed up the request, should not happen" };
        if (status == "in progress")    return { false, "This user has an ongoing export already" };
        if (status == "error")          return { false, "Server side error" };
    }

    return { false, "Unknown response, should not happen: " + reply.getText() };
}

StatusResult APIWrapper::checkStatus (const StatusDTO& about) const
{
    const auto reply = createRequest (apiUrl, "status", describe (about)).send (shouldStop);
    const auto json = reply.getJson();
    const auto status = getObjectString (json, { "status" });
    const auto message = getFirstMember (json, { "message" });

    if (! reply.wasAnswered())      return { StatusResult::failed, describeNoConnection ("status checking", reply) };
    if (status.isEmpty())           return { StatusResult::failed, {} };
    if (status == "ready")          return { StatusResult::ready, "Plugin ready to download" };
    if (status == "in progress")    return { StatusResult::inProgress, "Export is in progress" };
    if (status == "missing")        return { StatusResult::failed, "Request not found on server" };
    if (status == "expired")        return { StatusResult::failed, "Download link too old" };

    if (status == "error" && ! message.isVoid())
        return { StatusResult::failed, "Error during processing: " + message.toString() };

    return { StatusResult::failed, "Unknown error" };
}

WebReply APIWrapper::tryResult (const StatusDTO& about, const juce::File& target,
                                std::function<void (double)> onProgress) const
{
    auto request = createRequest (apiUrl, "result", describe (about));
    request.maxBytes = (juce::int64) 1 << 32;
    request.onProgress = std::move (onProgress);
    WebReply reply;

    reply.isComplete = replaceFile (target, [&] (auto& stream)
    {
        reply = request.download (stream, shouldStop);
        return reply.isGood();
    });

    return reply;
}
