#pragma once

#include "marketplace/service/CobaltForgeSettings.h"
#include "services/web/WebRequest.h"

struct MarketplaceProduct
{
    juce::String id {}, title {}, type {}, description {}, vendor {}, price {}, imageUrl {}, productUrl {}, slug {};
    juce::Image coverImage {}; // invalid when there is none
    bool featured = false;
};

/** The address of a product's page. */
juce::String getMarketplaceProductUrl (const MarketplaceProduct&);

/** What the marketplace offers for the Home page's gallery. */
struct ProductCatalogue
{
    /** Asks for the products and their covers, and waits: never on the message thread. */
    static ProductCatalogue fetch (CobaltForgeSettings, const WebRequest::ShouldStop&);

    std::vector<MarketplaceProduct> products {};
    juce::String spotlightDeveloperName {};
    juce::String message {}; // why there are no products
};
