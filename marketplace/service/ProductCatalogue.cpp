#include "marketplace/service/ProductCatalogue.h"

#include "services/JsonText.h"
#include "services/PictureFiles.h"
#include "services/web/WebAddress.h"

namespace
{
    MarketplaceProduct readProduct (const juce::var& object)
    {
        const auto text = [&object] (JsonKeys keys) { return getObjectString (object, keys); };
        const auto description = text ({ "short_description", "description" });

        return { .id = text ({ "id" }),
                 .title = text ({ "title", "name" }),
                 .type = text ({ "product_type", "plugin_type", "type" }),
                 .description = description.isEmpty() ? "CobaltForge product" : description.substring (0, 160),
                 .vendor = text ({ "developer_name", "seller_name", "vendor" }),
                 .price = text ({ "sale_price", "price" }),
                 .imageUrl = text ({ "cover_image", "image", "thumbnail" }),
                 .productUrl = text ({ "product_url", "marketplace_url", "url", "permalink", "href", "public_url", "store_url" }),
                 .slug = text ({ "slug", "handle" }),
                 .featured = (bool) getFirstMember (object, { "is_featured", "featured" }) };
    }

    juce::Image downloadCover (const juce::String& address, const WebRequest::ShouldStop& shouldStop)
    {
        const auto reply = WebRequest { .url = juce::URL::createWithoutParsing (address.replace (" ", "%20")), // may be signed as it stands
                                        .timeoutMs = 15000,
                                        .maxRedirects = 4,
                                        .maxBytes = 12 * 1024 * 1024 }.send (shouldStop);

        return reply.isComplete ? decodeCover (reply.body.getData(), reply.body.getSize()) : juce::Image();
    }
}

juce::String getMarketplaceProductUrl (const MarketplaceProduct& product)
{
    const juce::String site (MarketplaceAddresses::webSite);

    if (const auto link = product.productUrl.trim(); link.isNotEmpty())
        return isWebAddress (link) ? link : site + (link.startsWithChar ('/') ? "" : "/") + link;

    const juce::URL page (site + "/Marketplace");
    const auto handle = product.slug.isNotEmpty() ? product.slug : product.id;
    return (handle.isNotEmpty() ? page.withParameter ("product", handle) : page.withParameter ("search", product.title)).toString (true);
}

ProductCatalogue ProductCatalogue::fetch (CobaltForgeSettings settings, const WebRequest::ShouldStop& shouldStop)
{
    settings.normalise();
    WebReply reply;

    if (settings.apiBaseUrl != MarketplaceAddresses::defaultApiBase) // nobody is there
        reply = WebRequest { .url = settings.buildHomeCatalogUrl(), .timeoutMs = 6000, .maxRedirects = 3 }.send (shouldStop);

    if (reply.isHtml())
        return { .message = "CobaltForge catalog endpoint returned an HTML page, not product JSON. Check the API route/deployment." };

    if (reply.status < 200 || reply.status >= 300) // nobody, or a service that refuses
        return { .message = "Could not reach the CobaltForge catalog endpoint. Check network and API Base URL." };

    const auto json = reply.getJson();

    if (json.getDynamicObject() == nullptr)
        return { .message = "CobaltForge catalog response was not valid JSON." };

    ProductCatalogue catalogue { .spotlightDeveloperName = getObjectString (json["developer_spotlight"], { "developer_name", "name" }) };

    if (const auto* elements = json["products"].getArray())
        for (const auto& element : *elements)
            if (auto product = readProduct (element);
                product.title.isNotEmpty() && std::ssize (catalogue.products) < settings.homeGalleryLimit)
                catalogue.products.push_back (std::move (product));

    for (auto& product : catalogue.products)
        product.coverImage = downloadCover (product.imageUrl, shouldStop);

    if (catalogue.products.empty())
        catalogue.message = "No products matched the current home-gallery filters in CobaltForge settings.";

    return catalogue;
}
