#pragma once

#include "marketplace/service/CredentialStore.h"
#include "services/web/MarketplaceAddresses.h"

/** How the application reaches the marketplace. Whoever needs it loads a copy of its own, on any thread. */
struct CobaltForgeSettings
{
    juce::String apiKey; // never in the file
    juce::String apiBaseUrl = MarketplaceAddresses::defaultApiBase;
    juce::String connectionTestEndpoint = "/functions/vantrelAPI?route=/connection";
    juce::String productsEndpoint = "/functions/vantrelAPI?route=/products&owner=seller&vantrel_created=1&status=all";
    juce::String publishEndpoint = "/functions/vantrelAPI?route=/plugins/publish";
    juce::String pluginId, productId;
    juce::String productTitle; // for questions; empty when the id was typed
    bool publishOnExport = false, autoDownloadSamples = false, cachePreviews = true;

    static constexpr int maxGalleryLimit = 8;
    int homeGalleryLimit = 4;
    juce::String homeGalleryCategory, homeGalleryKeywords, homeGalleryProductIds, homeGalleryDeveloperId;
    juce::String homeGallerySort = "featured";
    bool homeGalleryFeaturedOnly = false, homeGallerySpotlight = true, homeGalleryDeveloperSpotlight = true;

    bool operator== (const CobaltForgeSettings&) const = default;

    static juce::File getSettingsFile();

    /** Normalised; the defaults where the file says nothing. */
    static CobaltForgeSettings load (const CredentialStore& = CredentialStore::get());

    /** The same without asking for the key, which can make the system ask the user. */
    static CobaltForgeSettings loadWithoutKey();

    void save (CredentialStore& = CredentialStore::get()) const;

    /** Trims, limits, fills in what is empty and rewrites older forms of the endpoints. */
    void normalise();

    static juce::String normaliseCobaltForgeEndpoint (juce::String endpoint);
    static juce::String makeVantrelFunctionEndpoint (juce::String remainder);

    /** An empty endpoint means the connection test. */
    static juce::String buildUrl (CobaltForgeSettings, juce::String endpoint);
    juce::URL buildHomeCatalogUrl() const;
};
