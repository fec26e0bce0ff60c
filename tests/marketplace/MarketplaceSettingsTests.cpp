#include "marketplace/MarketplaceSettings.h"
#include "tests/support/ComponentSearch.h"
#include "tests/support/Messages.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestMarketplace.h"

namespace
{
    struct TestStore final : public CredentialStore
    {
        juce::String read() const override    { return key; }

        bool write (const juce::String& newKey) override
        {
            key = refuses ? key : newKey;
            return ! refuses;
        }

        juce::String key;
        bool refuses = false;
    };

    juce::TextEditor& getField (MarketplaceSettings& tab, const juce::String& name)
    {
        return *findComponent<juce::TextEditor> (tab, [&name] (auto& field) { return field.getName() == name; });
    }

    bool pressAndSee (MarketplaceSettings& tab, const juce::String& button, const juce::String& status)
    {
        findButton (tab, button)->onClick();
        return runMessagesUntil ([&] { return showsLabel (tab, status); }) && findButton (tab, "Test Connection")->isEnabled();
    }
}

class MarketplaceSettingsTests final : public juce::UnitTest
{
public:
    MarketplaceSettingsTests() : UnitTest ("Marketplace settings", "marketplace") {}

    void runTest() override
    {
        const ScopedHome home;
        testEndpoints();
        testFile();
        testConnection();
        testProducts();
    }

private:
    void testEndpoints()
    {
        beginTest ("older forms of an endpoint are rewritten, once");

        for (const auto& [stored, expected] : { std::pair { "/api/vantrelAPI/connection", "/functions/vantrelAPI?route=/connection" },
                                                { "api/v1/vantrel/plugins/publish", "/functions/vantrelAPI?route=/plugins/publish" },
                                                { "/functions/vantrelAPI/products?owner=seller", "/functions/vantrelAPI?route=/products&owner=seller" },
                                                { "/API/vantrelapi?route=/connection", "/functions/vantrelAPI?route=/connection" },
                                                { "/api/vantrelAPI/", "/functions/vantrelAPI" },
                                                { "/api/vantrelAPI", "/functions/vantrelAPI" },
                                                { "/functions/vantrelAPI/?page=2", "/functions/vantrelAPI?page=2" },
                                                { "/api/v1/vantrel/functions/vantrelAPI?a=b", "/functions/vantrelAPI?a=b" },
                                                { " plugins/publish ", "/plugins/publish" },
                                                { "HTTP://other.example/api/vantrelAPI/x", "HTTP://other.example/api/vantrelAPI/x" } })
        {
            expectEquals (CobaltForgeSettings::normaliseCobaltForgeEndpoint (stored), juce::String (expected));
            expectEquals (CobaltForgeSettings::normaliseCobaltForgeEndpoint (expected), juce::String (expected));
        }
    }

    void testFile()
    {
        beginTest ("an old file is mended when read; its key leaves it only for a store that takes it");

        const auto file = CobaltForgeSettings::getSettingsFile();
        file.create();
        file.replaceWithText (R"(<Other apiKey=" old-key " apiBaseUrl="https://a.example//" publishEndpoint="" homeGalleryLimit="x"
                                 productsEndpoint="/api/vantrelAPI/products?owner=seller" homeGallerySort=" Rating" cachePreviews="0"
                                 publishOnExport="yes" homeGalleryKeywords="warm &amp; wide"/>)");
        TestStore store;
        const auto loaded = CobaltForgeSettings::load (store);

        CobaltForgeSettings expected;
        expected.apiKey = "old-key";
        expected.apiBaseUrl = "https://a.example";
        expected.homeGalleryLimit = 1;
        expected.homeGallerySort = "rating";
        expected.homeGalleryKeywords = "warm & wide";
        expected.cachePreviews = false;
        expected.publishOnExport = true;
        expect (loaded == expected);
        expectEquals (loaded.buildHomeCatalogUrl().getQueryString(),
                      juce::String ("?limit=1&sort=rating&keywords=warm%20%26%20wide&spotlight=1&developer_spotlight=1"));

        for (const auto refuses : { true, false })
        {
            store.refuses = refuses;
            loaded.save (store);
            expect (file.loadFileAsString().contains ("old-key") == refuses);
            expect (CobaltForgeSettings::load (store) == expected);
        }

        store.refuses = true;
        expected.apiKey = "new-key";
        expected.save (store);
        expect (! file.loadFileAsString().contains ("apiKey"), "no key is ever added");
    }

    void testConnection()
    {
        beginTest ("every reply to the connection test gives its text, and the key goes nowhere else");

        const TestServer elsewhere (TestServer::Reply { 200, "{}" });
        struct Case { TestServer::Reply reply; const char* status; };

        for (const auto& c : { Case { { 200, R"({"ok":null,"success":true})" }, "Connected" },
                               Case { { 200, R"({"ok":false})" }, "Connection failed (HTTP 200)" },
                               Case { { 404, R"({"error":"No route"})" }, "No route (HTTP 404)" },
                               Case { { 500, R"({"message":{},"detail":"http is down"})" }, "http is down" },
                               Case { { 200, " <html>" }, "Connection failed (HTTP 200)" },
                               Case { { 200, R"({"ok":)", {}, 6 }, "Connection failed (HTTP 200)" },
                               Case { { 200, std::string (5 << 20, ' ') }, "Connection failed (HTTP 200)" },
                               Case { { 400, std::string (200000, '[') }, "Connection failed (HTTP 400)" },
                               Case { { 302, "", "Location: " + elsewhere.getAddress() + "\r\n" }, "Connection failed (HTTP 302)" } })
        {
            const TestMarketplace market (c.reply);
            MarketplaceSettings tab;
            expect (pressAndSee (tab, "Test Connection", c.status), c.status);

            const auto request = market.server.getRequests().at (0);
            expectEquals (juce::URL::removeEscapeChars (request.target), juce::String ("/functions/vantrelAPI?route=/connection"));
            expectEquals (request.headers["Authorization"], "Bearer " + request.headers["X-CobaltForge-API-Key"]);
            expect (request.headers["Authorization"].endsWith (market.key));
        }

        expect (elsewhere.getRequests().empty());

        beginTest ("the key isn't sent where others could read it");

        {
            const TestMarketplace market (TestServer::Reply { 200, "{}" });
            MarketplaceSettings tab;

            for (const auto& address : { market.server.getAddress().replace ("127.0.0.1", "localhost"),
                                         market.server.getAddress().replace ("127.0.0.1:", "127.0.0.1:80@localhost:") })
            {
                getField (tab, "API Base URL").setText (address);
                expect (pressAndSee (tab, "Test Connection", "The API key is only sent to an https:// address"), address);
            }

            expect (market.server.getRequests().empty());
        }

        beginTest ("without a key nothing is sent; a tab may go while it waits");

        const TestMarketplace silent (TestServer::Reply { 0 });
        MarketplaceSettings tab;
        getField (tab, "API Key").setText (" ");
        expect (pressAndSee (tab, "Load Products", "Add API key first") && silent.server.getRequests().empty());

        getField (tab, "API Key").setText (silent.key);
        getField (tab, "API Base URL").setText (TestServer (TestServer::Reply()).getAddress());
        expect (pressAndSee (tab, "Test Connection", "Could not connect"));
        expect (! CobaltForgeSettings::getSettingsFile().loadFileAsString().contains (silent.key));

        silent.settings.save();
        auto waiting = std::make_unique<MarketplaceSettings>();
        findButton (*waiting, "Test Connection")->onClick();
        expect (runMessagesUntil ([&] { return silent.server.getRequests().size() == 1; }));
        expect (! findButton (*waiting, "Load Products")->isEnabled());
        waiting.reset();
    }

    void testProducts()
    {
        beginTest ("products are listed, opened and published; a typed id that isn't among them stays");

        TestMarketplace market ([] (const TestServer::Request& request)
        {
            return TestServer::Reply { 200, request.method == "POST" ? "{}" : R"({"items":[{"id":"unseen"}],"data":[
                {"id":"a/1&","title":"Echo","plugin_id":"p1"}, {"title":"No id"}, 7, {"uuid":12,"status":"published"}]})" };
        });

        MarketplaceSettings tab;
        expect (! findButton (tab, "Publish")->isEnabled());
        getField (tab, "Product ID").setText ("mine", false);
        expect (pressAndSee (tab, "Load Products", "Loaded 2 Vantrel products"));
        expect (market.server.getRequests().back().target.endsWith ("&status=all&limit=100"));
        expect (CobaltForgeSettings::load().productId == "mine" && CobaltForgeSettings::load().pluginId.isEmpty());
        expect (! findButton (tab, "Publish")->isEnabled());

        getField (tab, "Product ID").setText ("12", false);
        expect (pressAndSee (tab, "Load Products", "Loaded 2 Vantrel products") && showsLabel (tab, "12 - published"));

        getField (tab, "Product ID").setText ({}, true);
        runPendingMessages();
        expect (pressAndSee (tab, "Load Products", "Loaded 2 Vantrel products"));
        expect (! findButton (tab, "Publish")->isEnabled() && CobaltForgeSettings::load().productId.isEmpty(), "the user chooses");

        findComponent<juce::ComboBox> (tab)->setSelectedItemIndex (0, juce::sendNotificationSync);
        expect (showsLabel (tab, "Echo - draft") && CobaltForgeSettings::load().productTitle == "Echo");
        expect (CobaltForgeSettings::load().productId == "a/1&" && CobaltForgeSettings::load().pluginId == "p1");

        findButton (tab, "Open")->onClick();
        expectEquals (market.openedPages[0], market.server.getAddress() + "/ProductEditor?id=a%2F1%26");

        expect (pressAndSee (tab, "Publish", "Loaded 2 Vantrel products"));
        const auto update = market.server.getRequests().at (3);
        expectEquals (update.method + " " + update.target, juce::String ("POST /functions/vantrelAPI?route=/products/a%2F1%26/control"));
        expectEquals (juce::JSON::parse (update.body)["status"].toString(), juce::String ("published"));
    }
};

static MarketplaceSettingsTests marketplaceSettingsTests;
