#pragma once

#include "marketplace/service/CobaltForgeSettings.h"
#include "services/web/WebAddress.h"
#include "tests/support/TestServer.h"

/** A marketplace on this computer that the saved settings point to, with a key, and a browser that only takes notes. */
struct TestMarketplace
{
    template <typename Answer>
    explicit TestMarketplace (Answer answer) : server (std::move (answer))
    {
        settings.apiBaseUrl = server.getAddress();
        settings.apiKey = key;
        settings.save();
    }

    ~TestMarketplace()
    {
        CredentialStore::get().write ({});
        CobaltForgeSettings::getSettingsFile().deleteFile();
    }

    static constexpr auto key = "cf_test_secret";

    TestServer server;
    CobaltForgeSettings settings;
    juce::StringArray openedPages;
    const juce::ScopedValueSetter<decltype (webBrowser)> browser {
        webBrowser, [this] (const juce::URL& page) { openedPages.add (page.toString (true)); }
    };
};
