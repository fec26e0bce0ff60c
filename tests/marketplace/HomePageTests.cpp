#include "services/TreeFiles.h"
#include "tests/support/ComponentSearch.h"
#include "tests/support/Messages.h"
#include "tests/support/TestMarketplace.h"
#include "tests/support/TestMouse.h"
#include "tests/support/TestProgram.h"

class HomePageTests final : public juce::UnitTest
{
public:
    HomePageTests() : UnitTest ("Home page", "marketplace") {}

    void runTest() override
    {
        testGallery();
        testCovers();
        testBadCatalogues();
        testProductPages();
        testRecentProjects();
        testOpening();
    }

private:
    static bool waitForCatalogue (const HomePage& page)
    {
        const auto& catalogue = page.landingContent.getCatalogue();
        return runMessagesUntil ([&] { return catalogue.message.isNotEmpty() || ! catalogue.products.empty(); });
    }

    static juce::Colour getBackground (HomePage& page)    { return page.createComponentSnapshot (page.getLocalBounds()).getPixelAt (5, 5); }

    void testGallery()
    {
        beginTest ("one request fills the gallery; a click opens a product, and nothing on a placeholder");

        const ScopedHome home;
        juce::MemoryOutputStream png;
        juce::PNGImageFormat().writeImageToStream (juce::Image (juce::Image::RGB, 8, 6, true), png);
        const auto localPicture = home.folder.getChildFile ("private.png");
        localPicture.replaceWithData (png.getData(), png.getDataSize());

        TestMarketplace market ([&] (const TestServer::Request& request) -> TestServer::Reply
        {
            if (request.target == "/cover")
                return { 200, std::string (static_cast<const char*> (png.getData()), png.getDataSize()) };

            const auto json = juce::String (R"({"developer_spotlight":{"name":"Ada"},"products":[ {"image":"HERE/cover"}, 5,
                {"title":"One","sale_price":0,"price":20,"is_featured":false,"featured":true,"cover_image":"HERE/cover","slug":"one"},
                {"name":"Two","sale_price":null,"price":20,"featured":"yes","image":"HERE/no-picture","description":"LONG"},
                {"title":"Three","thumbnail":"FILE","vendor":[1]}, {"title":"Four"}, {"title":"Five","image":"HERE/cover"} ]})");

            return { 200, json.replace ("HERE", "http://" + request.headers["Host"])
                              .replace ("FILE", juce::URL (localPicture).toString (false))
                              .replace ("LONG", juce::String::repeatedString ("x", 200)).toStdString() };
        });

        HomePage page;
        expect (waitForCatalogue (page));

        const auto requests = market.server.getRequests();
        expectEquals ((int) requests.size(), 3, "the catalogue, and the covers of what is shown");
        expectEquals (requests[0].target,
                      juce::String ("/functions/vantrelCatalog?limit=4&sort=featured&spotlight=1&developer_spotlight=1"));
        expect (! requests[0].headers.getDescription().contains (market.key));

        juce::StringArray seen { page.landingContent.getCatalogue().spotlightDeveloperName };

        for (const auto& p : page.landingContent.getCatalogue().products)
            seen.add (p.title + p.vendor + "/" + p.price + (p.featured ? "/featured/" : "/") + juce::String (p.description.length())
                        + (p.coverImage.isValid() ? "/cover" : ""));

        expectEquals (seen.joinIntoString (" "), juce::String ("Ada One/0/19/cover Two/20/featured/160 Three//19 Four//19"));

        page.setSize (1200, 1100);
        expect (getBackground (page) == juce::Colour (0xff1d1d1f));
        ThemeManager::getInstance().setDarkMode (false);
        expect (getBackground (page) == juce::Colours::white);
        ThemeManager::getInstance().setDarkMode (true);

        TestMouse mouse (page);
        mouse.click ({ 100, 900 });
        mouse.click ({ 10, 900 });
        expectEquals (market.openedPages.joinIntoString (" "), juce::String (MarketplaceAddresses::webSite) + "/Marketplace?product=one");
    }

    void testCovers()
    {
        beginTest ("covers are kept at the size of a card; huge ones and halves are left out");

        const ScopedHome home;
        const auto write = [] (int width, int height)
        {
            juce::MemoryOutputStream stream;
            juce::JPEGImageFormat().writeImageToStream (juce::Image (juce::Image::RGB, width, height, true), stream);
            return std::string (static_cast<const char*> (stream.getData()), stream.getDataSize());
        };

        const auto wide = write (4100, 2050), huge = write (5100, 5000);

        TestMarketplace market ([&] (const TestServer::Request& request) -> TestServer::Reply
        {
            if (request.target == "/wide")    return { 200, wide };
            if (request.target == "/huge")    return { 200, huge };
            if (request.target == "/half")    return { 200, wide, {}, 10 };

            const juce::String json (R"({"products":[{"title":"1","image":"HERE/wide"},
                {"title":"2","image":"HERE/huge"}, {"title":"3","image":"HERE/half"}]})");
            return { 200, json.replace ("HERE", "http://" + request.headers["Host"]).toStdString() };
        });

        const HomePage page;
        expect (waitForCatalogue (page));
        juce::StringArray sizes;

        for (const auto& product : page.landingContent.getCatalogue().products)
            sizes.add (product.coverImage.getBounds().toString());

        expectEquals (sizes.joinIntoString (", "), juce::String ("0 0 1024 512, 0 0 0 0, 0 0 0 0"));
    }

    void testBadCatalogues()
    {
        beginTest ("each bad reply gives its text");

        const ScopedHome home;
        struct Case { TestServer::Reply reply; const char* message; };

        for (const auto& c : { Case { { 500, "\n<html>" }, "returned an HTML page" },
                               Case { { 200, "[]" }, "was not valid JSON" },
                               Case { { 200, R"({"products":[{"title":"a"}]})", {}, 1 }, "was not valid JSON" },
                               Case { { 200, R"({"products":)" + std::string (200000, '[') }, "was not valid JSON" },
                               Case { { 200, R"({"products":[{"title":"a"}]})" + std::string (5 << 20, ' ') }, "was not valid JSON" },
                               Case { { 200, "\xff\xf0\x80" }, "was not valid JSON" },
                               Case { { 200, R"({"products":[]})" }, "No products matched" },
                               Case { { 200, R"({"products":{"title":"a"},"developer_spotlight":[3]})" }, "No products matched" } })
        {
            const TestMarketplace market (c.reply);
            HomePage page;
            expect (waitForCatalogue (page) && page.landingContent.getCatalogue().message.contains (c.message), c.message);

            page.setSize (1200, 1100);
            getBackground (page);
            TestMouse (page).click ({ 100, 900 });
            expect (market.openedPages.isEmpty());
        }

        {
            auto isRefusing = true;
            const TestMarketplace market ([&] (const TestServer::Request&) -> TestServer::Reply
            {
                return { isRefusing ? 401 : 200, isRefusing ? R"({"error":"no"})" : R"({"products":[{"title":"a"}]})" };
            });

            HomePage page;
            expect (waitForCatalogue (page) && page.landingContent.getCatalogue().message.startsWith ("Could not reach"));
            isRefusing = false;
            page.setVisible (true);
            expect (runMessagesUntil ([&] { return page.landingContent.getCatalogue().products.size() == 1; }), "asks again when shown");
        }

        for (const auto& address : { TestServer (TestServer::Reply()).getAddress(), juce::String(), juce::String ("file:///etc") })
        {
            CobaltForgeSettings settings;
            settings.apiBaseUrl = address;
            expect (ProductCatalogue::fetch (settings, [] { return false; }).message.startsWith ("Could not reach"), address);
        }
    }

    void testProductPages()
    {
        beginTest ("a product's page is always on the web");

        const juce::String site (MarketplaceAddresses::webSite);
        struct Case { MarketplaceProduct product; juce::String page; };

        for (const auto& c : { Case { { .productUrl = " HTTPS://shop.example/$(x) " }, "HTTPS://shop.example/%24%28x%29" },
                               Case { { .productUrl = "/bin/sh" }, site + "/bin/sh" },
                               Case { { .productUrl = "file:///bin/sh" }, site + "/file:///bin/sh" },
                               Case { { .id = "7", .title = "Echo" }, site + "/Marketplace?product=7" },
                               Case { { .title = "A & B" }, site + "/Marketplace?search=A%20%26%20B" } })
            expectEquals (createWebLink (getMarketplaceProductUrl (c.product)).toString (true), c.page);
    }

    void testRecentProjects()
    {
        beginTest ("the 24 newest projects are listed once each, whatever their files hold and wherever links lead");

        const ScopedHome home;
        const auto folder = FileUtil::getVantrelInstrumentsmacOS();
        const auto getFile = [&folder] (int i) { return folder.getChildFile (juce::String (i) + ".vntrl"); };

        for (int i = 0; i < 30; ++i)
        {
            getFile (i).replaceWithText (i == 29 ? "<X><VANTREL_STATE instrumentName='Piano' description='' pluginType='fx'/></X>"
                                         : i == 28 ? "<VANTREL_STATE eula='" + juce::String::repeatedString ("A", 100'000)
                                                       + "' name='a &gt; b > c'><GUI> a file that is read no further"
                                                   : "damaged");
            getFile (i).setLastModificationTime (juce::Time (2020, 0, 1 + i, 0, 0));
        }

        folder.createSymbolicLink (folder.getChildFile ("loop"), false);

        VantrelAppParameters opened (nullptr);
        opened.loadProjectFile (getFile (0));
        opened.loadProjectFile (folder.getChildFile ("gone.vntrl"));
        opened.saveToDisk();

        const auto projects = loadRecentProjects ([] { return false; });
        const auto describe = [&] (size_t i) { return projects.at (i).name + "|" + projects[i].description + "|" + projects[i].type; };

        expectEquals ((int) projects.size(), 24);
        expectEquals (describe (0), juce::String ("0|Instruments|Vantrel Project"));
        expectEquals (describe (1), juce::String ("Piano||fx"));
        expectEquals (describe (2), juce::String ("a > b > c|Instruments|Vantrel Project"));
        expectEquals (projects.back().name, juce::String ("7"));
    }

    void testOpening()
    {
        beginTest ("a double click opens a project, but starts a new one from a template");

        TestProgram program;
        saveValueTree (createGreenDefaultAppState(), FileUtil::getVantrelInstrumentsmacOS().getChildFile ("Mine.vntrl"));

        for (const auto& [file, title] : { std::pair { "Mine.vntrl", "Mine" }, { "Default.vntrl", "Untitled*" } })
        {
            program.main.setPage (AppNavigation::settingsPage);
            program.main.setPage (AppNavigation::homePage);

            const juce::Component::SafePointer page (findComponent<HomePage> (program.main));
            const auto& rows = page->landingContent.getRecentProjects();
            const auto find = [&rows, name = file]
            {
                return std::find_if (rows.begin(), rows.end(), [&] (auto& row) { return row.filePath.endsWith (name); });
            };
            expect (runMessagesUntil ([&] { return find() != rows.end(); }));

            page->landingContent.onOpenProjectFile (find()->filePath);
            expect (runMessagesUntil ([&] { return page == nullptr; }));
            expectEquals (program.window.getName(), juce::String (title));
        }
    }
};

static HomePageTests homePageTests;
