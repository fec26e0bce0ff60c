#pragma once

#include "marketplace/service/CobaltForgeSettings.h"
#include "services/web/WebRequest.h"

/** One of the developer's own products. */
struct CobaltForgeProductSummary
{
    juce::String id, title, status, pluginId, editUrl;
};

/** The requests that carry the developer's key. They wait for the reply, so never on the message thread, and follow no
    redirect, which would hand the key to another address. */
class DeveloperApi
{
public:
    struct Outcome
    {
        bool succeeded = false;
        juce::String message;
    };

    struct Products
    {
        Outcome outcome;
        std::vector<CobaltForgeProductSummary> list {};
        juce::String pluginId {}; // the first product's, else the one that the reply names
    };

    DeveloperApi (CobaltForgeSettings, WebRequest::ShouldStop);

    Outcome testConnection() const;
    Products loadProducts() const;
    Outcome setProductStatus (const juce::String& productId, const juce::String& status) const;
    Outcome publish (const juce::File& bundle, const juce::String& manifest) const;

private:
    juce::URL getUrl (const juce::String& endpoint) const    { return CobaltForgeSettings::buildUrl (settings, endpoint); }
    WebReply send (const juce::URL&, int timeoutMs, bool isForm = false) const;

    CobaltForgeSettings settings;
    WebRequest::ShouldStop shouldStop;
};
