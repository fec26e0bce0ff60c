#include "services/JsonText.h"
#include "services/web/WebRequest.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestServer.h"

class WebRequestTests final : public juce::UnitTest
{
public:
    WebRequestTests() : UnitTest ("Web requests", "services") {}

    void runTest() override
    {
        const auto never = [] { return false; };

        beginTest ("only a whole body with a status of 2xx is good");

        struct Case { const char* what; TestServer::Reply reply; bool isGood; size_t size; };

        for (const auto& c : { Case { "whole", { 201, "12345678" }, true, 8 },
                               Case { "empty", { 200, "" }, true, 0 },
                               Case { "an error", { 404, "gone" }, false, 4 },
                               Case { "cut off", { 200, "1234", {}, 2 }, false, 4 },
                               Case { "too long", { 200, "123456789" }, false, 8 } })
        {
            const TestServer server (c.reply);
            const auto reply = WebRequest { .url = juce::URL (server.getAddress()), .maxBytes = 8 }.send (never);
            expect (reply.status == c.reply.status && reply.isGood() == c.isGood && reply.body.getSize() == c.size, c.what);
        }

        beginTest ("no address reads a file of this computer");
        {
            const ScopedHome home;
            const juce::URL file (home.createFile ("secret.txt"));
            const TestServer redirecting ({ 302, "", "Location: " + file.toString (false) + "\r\n" });

            expect (WebRequest { file }.send (never).body.isEmpty());
            expect (WebRequest { .url = juce::URL (redirecting.getAddress()), .maxRedirects = 3 }.send (never).body.isEmpty());
        }

        beginTest ("a silent service is left when the time is up, or at once when the caller stops");
        {
            const TestServer silent (TestServer::Reply { 0 });
            const juce::URL url (silent.getAddress());

            expect (! WebRequest { .url = url, .timeoutMs = 3600000 }.send ([&] { return ! silent.getRequests().empty(); }).wasAnswered());
            expect (! WebRequest { .url = url, .timeoutMs = 1000 }.send (never).wasAnswered());
        }

        beginTest ("JSON is read up to a depth that the stack can take; brackets in texts don't count");

        const auto nest = [] (int depth) { return juce::String::repeatedString ("[", depth) + juce::String::repeatedString ("]", depth); };
        expect (parseJson (nest (100)).isArray());
        expect (parseJson (nest (200000)).isVoid());
        expect (parseJson ("['\"'," + nest (200000) + "]").isVoid());
        expect (parseJson ("[\"\\\"" + nest (200) + "\"]").isArray());
    }
};

static WebRequestTests webRequestTests;
