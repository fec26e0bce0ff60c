#include "marketplace/service/DeveloperApi.h"

#include "services/JsonText.h"

namespace
{
    struct Texts
    {
        const char* unanswered;
        const char* succeeded;
        const char* failed;
    };

    /** The first of the flags that the reply has decides; without any, its status does. A web page is no answer. */
    DeveloperApi::Outcome judge (const WebReply& reply, const Texts& texts,
                                 JsonKeys flags = { "ok", "success", "connected", "authenticated", "valid" })
    {
        if (reply.wasHeldBack)
            return { false, "The API key is only sent to an https:// address" };

        if (reply.wasBrokenOff)
            return { false, "The connection broke off before the service had answered" };

        if (! reply.wasAnswered())
            return { false, texts.unanswered };

        const auto json = reply.getJson();
        const auto flag = getFirstMember (json, flags);
        const auto succeeded = reply.isGood() && ! reply.isHtml() && (flag.isVoid() || (bool) flag);
        auto message = getObjectString (json, { "message", "status", "error", "detail" }).substring (0, 500); // a service may say anything

        if (message.isEmpty())
            message = succeeded ? texts.succeeded : texts.failed;

        if (! succeeded && ! message.containsIgnoreCase ("HTTP"))
            message << " (HTTP " << reply.status << ")";

        return { succeeded, message };
    }

    juce::String getPluginId (const juce::var& object)
    {
        return getObjectString (object, { "plugin_id", "pluginId", "app_id", "appId" });
    }

    std::vector<CobaltForgeProductSummary> readProducts (const juce::var& json)
    {
        const auto* elements = json.getArray();

        for (const auto* key : { "products", "data", "items" })
            if (elements == nullptr)
                elements = json[key].getArray();

        if (elements == nullptr)
            return {};

        std::vector<CobaltForgeProductSummary> products;

        for (const auto& element : *elements)
        {
            const auto id = getObjectString (element, { "product_id", "productId", "id", "uuid" });
            const auto title = getObjectString (element, { "title", "name" });
            const auto status = getObjectString (element, { "status" });

            if (id.isNotEmpty())
                products.push_back ({ id, title.isEmpty() ? id : title, status.isEmpty() ? "draft" : status, getPluginId (element),
                                      getObjectString (element, { "edit_url", "editUrl", "seller_url", "sellerUrl" }) });
        }

        return products;
    }
}

DeveloperApi::DeveloperApi (CobaltForgeSettings settingsToUse, WebRequest::ShouldStop stop)
    : settings (std::move (settingsToUse)), shouldStop (std::move (stop))
{
    settings.normalise();
}

WebReply DeveloperApi::send (const juce::URL& url, int timeoutMs, bool isForm) const
{
    juce::String headers ("Accept: application/json\r\n");

    if (! isForm) // which names its own type
        headers << "Content-Type: application/json\r\n";

    headers << "X-Vantrel-Client: Vantrel\r\n";

    const auto key = settings.apiKey.removeCharacters ("\r\n").trim();

    if (key.isNotEmpty())
        headers << "Authorization: Bearer " << key << "\r\nX-CobaltForge-API-Key: " << key << "\r\n";

    return WebRequest { .url = url, .headers = headers, .timeoutMs = timeoutMs, .isForm = isForm,
                        .holdsSecret = key.isNotEmpty() }.send (shouldStop);
}

DeveloperApi::Outcome DeveloperApi::testConnection() const
{
    return judge (send (getUrl (settings.connectionTestEndpoint), 12000), { "Could not connect", "Connected", "Connection failed" });
}

DeveloperApi::Products DeveloperApi::loadProducts() const
{
    const auto reply = send (getUrl (settings.productsEndpoint).withParameter ("limit", "100"), 15000);
    const auto json = reply.getJson();

    Products products { judge (reply, { "Could not load products", "Products endpoint reached", "No products returned" }),
                        readProducts (json) };

    if (const auto count = (int) products.list.size(); count > 0)
    {
        products.outcome = { true, "Loaded " + juce::String (count) + " Vantrel product" + (count == 1 ? "" : "s") };
        products.pluginId = products.list.front().pluginId;
    }

    if (products.pluginId.isEmpty())
        products.pluginId = getPluginId (json);

    return products;
}

DeveloperApi::Outcome DeveloperApi::setProductStatus (const juce::String& productId, const juce::String& status) const
{
    const auto body = createObject ({ { "status", status } });
    const auto route = "/products/" + juce::URL::addEscapeChars (productId, true, false) + "/control";
    const auto url = juce::URL::createWithoutParsing (CobaltForgeSettings::buildUrl (settings, "/functions/vantrelAPI?route=" + route));

    return judge (send (url.withPOSTData (juce::JSON::toString (body)), 15000),
                  { "Product update failed", "Product updated", "Product update failed" });
}

DeveloperApi::Outcome DeveloperApi::publish (const juce::File& bundle, const juce::String& manifest) const
{
    const auto form = getUrl (settings.publishEndpoint).withParameter ("metadata", manifest)
                                                       .withFileToUpload ("artifact", bundle, "application/zip");
    const auto reply = send (form, 45000, true);

    auto outcome = judge (reply,
                          { "Could not connect to CobaltForge publish endpoint.", "CobaltForge publish complete",
                            "CobaltForge publish failed" },
                          { "ok", "success", "published", "created", "updated" });

    const auto json = reply.getJson();
    const auto pluginId = getObjectString (json, { "plugin_id", "pluginId" });
    const auto productId = getObjectString (json, { "product_id", "productId" });

    if (outcome.succeeded && (pluginId + productId).isNotEmpty())
        outcome.message << " [" << pluginId << " / " << productId << "]";

    return outcome;
}
