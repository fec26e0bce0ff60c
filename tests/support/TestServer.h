#pragma once

/** A web service on the loopback address that answers as the test says and notes what it was asked. */
class TestServer final : private juce::Thread
{
public:
    struct Request
    {
        juce::String method, target; // "GET", "/path?query"
        juce::StringPairArray headers;
        std::string body;

        /** The parts of a multipart form in their order: name and content. */
        std::vector<std::pair<juce::String, std::string>> getFormFields() const;
    };

    struct Reply
    {
        int status = 200; // 0: the line stays open and silent
        std::string body {};
        juce::String headers {}; // lines that each end in CR LF
        size_t missingBytes = 0; // promised, but never sent
    };

    /** Called on the server's thread. */
    using Handler = std::function<Reply (const Request&)>;

    explicit TestServer (Handler);
    explicit TestServer (Reply always) : TestServer ([always] (const Request&) { return always; }) {}
    ~TestServer() override;

    /** "http://127.0.0.1:port". Once the server is gone, connections there are refused. */
    juce::String getAddress() const;

    std::vector<Request> getRequests() const;

private:
    void run() override;
    std::optional<Request> read (juce::StreamingSocket&);

    const Handler handler;
    juce::StreamingSocket listener;
    juce::CriticalSection lock;
    std::vector<Request> requests;
};
