#include "marketplace/service/CobaltForgeSettings.h"

#include "services/FileUtil.h"
#include "services/TreeFiles.h"
#include "services/web/WebAddress.h"

namespace
{
    const juce::String functionPath = "/functions/vantrelAPI";
    constexpr auto keyAttribute = "apiKey"; // of older files

    /** Everything that the file holds, in its order. */
    template <typename Visit>
    void forEachStoredField (CobaltForgeSettings& s, Visit visit)
    {
        visit ("apiBaseUrl", s.apiBaseUrl);
        visit ("connectionTestEndpoint", s.connectionTestEndpoint);
        visit ("productsEndpoint", s.productsEndpoint);
        visit ("publishEndpoint", s.publishEndpoint);
        visit ("pluginId", s.pluginId);
        visit ("productId", s.productId);
        visit ("productTitle", s.productTitle);
        visit ("publishOnExport", s.publishOnExport);
        visit ("autoDownloadSamples", s.autoDownloadSamples);
        visit ("cachePreviews", s.cachePreviews);
        visit ("homeGalleryLimit", s.homeGalleryLimit);
        visit ("homeGalleryCategory", s.homeGalleryCategory);
        visit ("homeGalleryKeywords", s.homeGalleryKeywords);
        visit ("homeGalleryProductIds", s.homeGalleryProductIds);
        visit ("homeGalleryDeveloperId", s.homeGalleryDeveloperId);
        visit ("homeGallerySort", s.homeGallerySort);
        visit ("homeGalleryFeaturedOnly", s.homeGalleryFeaturedOnly);
        visit ("homeGallerySpotlight", s.homeGallerySpotlight);
        visit ("homeGalleryDeveloperSpotlight", s.homeGalleryDeveloperSpotlight);
    }

    CobaltForgeSettings readSettings (const juce::ValueTree& stored)
    {
        CobaltForgeSettings settings;

        forEachStoredField (settings, [&stored] <typename Type> (const char* name, Type& field)
        {
            field = juce::VariantConverter<Type>::fromVar (stored.getProperty (name, field));
        });

        settings.normalise();
        return settings;
    }

    bool removePrefix (juce::String& text, const juce::String& prefix)
    {
        if (! text.startsWithIgnoreCase (prefix))
            return false;

        text = text.substring (prefix.length());
        return true;
    }
}

juce::File CobaltForgeSettings::getSettingsFile()
{
    return FileUtil::getSettingsFolder().getChildFile ("cobaltforge_settings.xml");
}

CobaltForgeSettings CobaltForgeSettings::loadWithoutKey()    { return readSettings (loadValueTree (getSettingsFile())); }

CobaltForgeSettings CobaltForgeSettings::load (const CredentialStore& store)
{
    const auto stored = loadValueTree (getSettingsFile());
    auto settings = readSettings (stored);
    settings.apiKey = store.read().trim();

    if (settings.apiKey.isEmpty())
        settings.apiKey = stored[keyAttribute].toString().trim();

    return settings;
}

void CobaltForgeSettings::save (CredentialStore& store) const
{
    auto settings = *this;
    settings.normalise();

    juce::ValueTree stored ("CobaltForgeSettings");
    forEachStoredField (settings, [&stored] (const char* name, const auto& field) { stored.setProperty (name, field, nullptr); });

    if (store.read() != settings.apiKey && ! store.write (settings.apiKey)) // an older file must not lose the only copy
        if (const auto before = loadValueTree (getSettingsFile()); before.hasProperty (keyAttribute))
            stored.setProperty (keyAttribute, before[keyAttribute], nullptr);

    getSettingsFile().getParentDirectory().createDirectory();
    saveValueTree (stored, getSettingsFile());
}

void CobaltForgeSettings::normalise()
{
    const CobaltForgeSettings defaults;

    for (auto* text : { &apiKey, &pluginId, &productId, &homeGalleryCategory, &homeGalleryKeywords, &homeGalleryProductIds,
                        &homeGalleryDeveloperId })
        *text = text->trim();

    apiBaseUrl = apiBaseUrl.trim().trimCharactersAtEnd ("/ \t\r\n");

    if (apiBaseUrl.isEmpty())
        apiBaseUrl = defaults.apiBaseUrl;

    for (auto endpoint : { &CobaltForgeSettings::connectionTestEndpoint, &CobaltForgeSettings::productsEndpoint,
                           &CobaltForgeSettings::publishEndpoint })
    {
        this->*endpoint = normaliseCobaltForgeEndpoint (this->*endpoint);

        if ((this->*endpoint).isEmpty())
            this->*endpoint = defaults.*endpoint;
    }

    if (productsEndpoint == functionPath + "?route=/products&owner=seller")
        productsEndpoint = defaults.productsEndpoint;

    homeGalleryLimit = juce::jlimit (1, maxGalleryLimit, homeGalleryLimit);
    homeGallerySort = homeGallerySort.trim().toLowerCase();

    if (! juce::StringArray { "featured", "newest", "rating", "sales" }.contains (homeGallerySort))
        homeGallerySort = defaults.homeGallerySort;
}

juce::String CobaltForgeSettings::normaliseCobaltForgeEndpoint (juce::String endpoint)
{
    endpoint = endpoint.trim();

    if (endpoint.isEmpty() || isWebAddress (endpoint))
        return endpoint;

    if (! endpoint.startsWithChar ('/'))
        endpoint = "/" + endpoint;

    for (const auto* prefix : { "/api/vantrelAPI/", "/functions/vantrelAPI/", "/api/v1/vantrel/" })
        if (removePrefix (endpoint, prefix))
            return makeVantrelFunctionEndpoint (endpoint);

    if (endpoint.upToFirstOccurrenceOf ("?", false, false).equalsIgnoreCase ("/api/vantrelAPI"))
        return functionPath + endpoint.fromFirstOccurrenceOf ("?", true, false);

    return endpoint;
}

juce::String CobaltForgeSettings::makeVantrelFunctionEndpoint (juce::String remainder)
{
    remainder = remainder.trim().trimCharactersAtStart ("/");

    for (const auto* prefix : { "api/", "functions/", "vantrelAPI/", "v1/vantrel/" })
        removePrefix (remainder, prefix);

    const auto route = remainder.upToFirstOccurrenceOf ("?", false, false);

    if (route.isEmpty() || route.equalsIgnoreCase ("vantrelAPI"))
        return functionPath + remainder.fromFirstOccurrenceOf ("?", true, false);

    const auto path = route.trimCharactersAtStart ("/");
    juce::StringArray pairs { path.isEmpty() ? path : "route=/" + path, remainder.fromFirstOccurrenceOf ("?", false, false) };
    pairs.removeEmptyStrings (false);
    return pairs.isEmpty() ? functionPath : functionPath + "?" + pairs.joinIntoString ("&");
}

juce::String CobaltForgeSettings::buildUrl (CobaltForgeSettings settings, juce::String endpoint)
{
    settings.normalise();
    endpoint = normaliseCobaltForgeEndpoint (endpoint.trim().isEmpty() ? settings.connectionTestEndpoint : endpoint);
    return isWebAddress (endpoint) ? endpoint : settings.apiBaseUrl + endpoint;
}

juce::URL CobaltForgeSettings::buildHomeCatalogUrl() const
{
    auto s = *this;
    s.normalise();

    const auto flag = [] (bool isOn) { return juce::String (isOn ? "1" : ""); };

    const std::pair<const char*, juce::String> query[] = { { "limit", juce::String (s.homeGalleryLimit) },
                                                           { "sort", s.homeGallerySort },
                                                           { "category", s.homeGalleryCategory },
                                                           { "keywords", s.homeGalleryKeywords },
                                                           { "ids", s.homeGalleryProductIds },
                                                           { "developer_id", s.homeGalleryDeveloperId },
                                                           { "featured", flag (s.homeGalleryFeaturedOnly) },
                                                           { "spotlight", flag (s.homeGallerySpotlight) },
                                                           { "developer_spotlight", flag (s.homeGalleryDeveloperSpotlight) } };
    juce::URL url (s.apiBaseUrl + "/functions/vantrelCatalog");

    for (const auto& [name, value] : query)
        if (value.isNotEmpty())
            url = url.withParameter (name, value);

    return url;
}
