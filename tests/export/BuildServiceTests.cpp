#include "export/compile/ServerExportClient.h"
#include "marketplace/service/CredentialStore.h"
#include "tests/support/Messages.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestServer.h"

class BuildServiceTests final : public juce::UnitTest
{
public:
    BuildServiceTests() : UnitTest ("Build service", "export") {}

    void runTest() override
    {
        auto& store = CredentialStore::get (CredentialStore::buildServiceToken);
        store.write (token);
        testDownload();
        testAnswers();
        testCancelling();
        store.write ({});
    }

private:
    static constexpr auto token = "Token123";
    using Phase = ServerExportClient::Phase;

    struct Client
    {
        explicit Client (const juce::String& address)
        {
            client.apiUrl = address;
            client.statusIntervalMs = 10;
        }

        void start (const juce::String& system = "macos")
        {
            client.startExportRequest (target, { {}, "A \"B\"", "Acme", "ABCD", system, "fx", "data" });
        }

        bool finish()
        {
            return runMessagesUntil ([this] { return client.phase == Phase::finished; });
        }

        const ScopedHome home;
        const juce::File target = home.createFile ("plugin.zip", "older");
        RMemoryLog log;
        ServerExportClient client { "ann.lee@acme", log };
    };

    static TestServer::Reply withStatus (const std::string& word, const std::string& more = {})
    {
        return { 200, "{\"status\": \"" + word + "\"" + more + "}" };
    }

    static TestServer::Handler answer (TestServer::Reply generate, TestServer::Reply status = {},
                                       TestServer::Reply result = {})
    {
        return [=] (const TestServer::Request& request)
        {
            return request.target.endsWith ("generate") ? generate : request.target.endsWith ("status") ? status : result;
        };
    }

    void testDownload()
    {
        beginTest ("an order is placed once, followed until it is ready, and downloaded; the token stays out of the log");

        TestServer server ([asked = 0] (const TestServer::Request& request) mutable
        {
            return answer (withStatus ("received"), withStatus (++asked < 4 ? "in progress" : "ready"),
                           { 200, "the plug-in" }) (request);
        });

        Client user (server.getAddress());
        user.start();
        user.start();
        expect (user.finish() && user.client.success && user.client.progress >= 1.0, user.client.statusMessage);
        expectEquals (user.target.loadFileAsString(), juce::String ("the plug-in"));
        expect (! user.log.getText().contains (token));

        const auto requests = server.getRequests();
        juce::StringArray targets;

        for (const auto& request : requests)
        {
            targets.add (request.method + request.target.replace ("/api/v1/file/", " "));
            expectEquals (request.headers["Authorization"], "Bearer " + juce::String (token));
            expectEquals (request.headers["Content-Type"], juce::String ("application/json; charset=utf-8"));
        }

        expectEquals (targets.joinIntoString (","),
                      juce::String ("POST generate,POST status,POST status,POST status,POST result"));
        expectEquals (juce::String (requests.front().body),
                      juce::String (R"({"PluginName": "A \"B\"", "CompanyName": "Acme", "UniqueCode": "ABCD", "UserId": "annleeacme", )"
                                    R"("PluginType": "fx", "OperatingSystem": "macos", "VantrelVersion": "2.5.0", "Vst3Data": "data"})"));
        expectEquals (juce::String (requests.back().body),
                      juce::String (R"({"UserId": "annleeacme", "PluginName": "A \"B\"", "PluginType": "fx", "OperatingSystem": "macos"})"));
    }

    void testAnswers()
    {
        beginTest ("every other answer ends it with its text, and leaves an older download alone");

        const auto received = withStatus ("received"), ready = withStatus ("ready"),
                   error = withStatus ("error", ", \"message\": \"disk\"");

        struct Case { const char* system; TestServer::Handler handler; juce::String status; };

        for (const auto& c : { Case { "windows", answer (withStatus ("done")), "Export finished successfully" },
                               Case { "windows", answer (error), "Export failed: Server side error: disk" },
                               Case { "windows", answer (withStatus ("error")),
                                      "Export failed: Malformed response: {\"status\": \"error\"}" },
                               Case { "Windows", answer (error), "Export failed: Server side error" },
                               Case { "macos", answer (withStatus ("update")),
                                      "Export failed: Vantrel version is too old" },
                               Case { "macos", answer ({ 502, "<html>" }), "Export failed: " },
                               Case { "macos", answer (received, error), "Export failed: Error during processing: disk" },
                               Case { "macos", answer (received, withStatus ("Ready")), "Export failed: Unknown error" },
                               Case { "macos", answer (received, ready, { 404, "no such page" }),
                                      "Download failed with status: 404" },
                               Case { "macos", answer (received, ready, { 200, "half", {}, 100 }),
                                      "Download failed with status: 200" } })
        {
            const TestServer server (c.handler);
            Client user (server.getAddress());
            user.start (c.system);
            expect (user.finish() && user.client.success == c.status.endsWith ("successfully"), c.status);
            expectEquals (user.client.statusMessage, c.status);
            expectEquals (user.target.loadFileAsString(), juce::String ("older"));
        }

        beginTest ("the token goes over plain http to no other address than 127.0.0.1");

        const TestServer server (received);
        Client user (server.getAddress().replace ("127.0.0.1", "localhost"));
        user.start();
        expect (user.finish() && server.getRequests().empty());
        expect (user.client.statusMessage.endsWith ("during plugin generation, HTTP code: 0"), user.client.statusMessage);
    }

    void testCancelling()
    {
        beginTest ("a service that stays silent blocks nothing, and can be cancelled and asked again");

        TestServer silent (TestServer::Reply { 0 }), done (withStatus ("done"));
        Client user (silent.getAddress());
        user.start();
        expect (runMessagesUntil ([&] { return ! silent.getRequests().empty(); }) && user.client.phase == Phase::waiting);
        user.client.cancelExportRequest();
        expect (user.client.phase == Phase::idle);

        user.client.apiUrl = done.getAddress();
        user.start ("windows");
        expect (user.finish());
        runMessages (100);
        expect (user.client.success, "the cancelled request has spoken");
    }
};

static BuildServiceTests buildServiceTests;
