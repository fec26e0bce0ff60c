/*
 * Answers HTTP requests on one thread, one connection after another. run accepts a connection,
 * read collects the whole request, the request is noted, and the handler's reply is written before
 * the connection closes. The handler runs on that thread, so a slow one holds up the clients after
 * it. Only the list of requests is shared with the test's thread, and the lock guards it.
 */
#include "tests/support/TestServer.h"

#include <csignal>

// A socket may take fewer bytes than offered, so this goes on until all are sent, and gives up
// without a word when the client has gone.
static void write (juce::StreamingSocket& socket, const std::string& bytes)
{
    for (size_t done = 0; done < bytes.size();)
    {
        const auto numWritten = socket.write (bytes.data() + done, (int) (bytes.size() - done));

        if (numWritten <= 0)
            return;

        done += (size_t) numWritten;
    }
}

TestServer::TestServer (Handler handlerToUse) : Thread ("TestServer"), handler (std::move (handlerToUse))
{
    std::signal (SIGPIPE, SIG_IGN); // clients may hang up
    // Port 0 lets the system pick a free one, so servers can run side by side; getAddress asks
    // which it was.
    [[maybe_unused]] const auto isListening = listener.createListener (0, "127.0.0.1");
    jassert (isListening);
    startThread();
}

// Waits without a limit, so that run is over before the members it uses are destroyed.
TestServer::~TestServer()    { stopThread (-1); }

juce::String TestServer::getAddress() const    { return "http://127.0.0.1:" + juce::String (listener.getBoundPort()); }

std::vector<TestServer::Request> TestServer::getRequests() const
{
    const juce::ScopedLock scope (lock);
    return requests;
}

// Nothing is returned when the client hangs up early or the server is stopping.
std::optional<TestServer::Request> TestServer::read (juce::StreamingSocket& socket)
{
    std::string bytes;

    const auto readMore = [&]
    {
        // Waits in steps of 10 ms, so that a silent client can't hold up the destructor.
        while (! threadShouldExit() && socket.waitUntilReady (true, 10) == 0) {}

        std::array<char, 65536> block;
        // The false makes it take what has arrived instead of waiting for a full block.
        const auto numRead = threadShouldExit() ? 0 : socket.read (block.data(), (int) block.size(), false);
        bytes.append (block.data(), (size_t) std::max (0, numRead));
        return numRead > 0;
    };

    while (bytes.find ("\r\n\r\n") == std::string::npos)
        if (! readMore())
            return {};

    const auto headLength = bytes.find ("\r\n\r\n");
    const auto lines = juce::StringArray::fromLines (juce::String (bytes.substr (0, headLength)));
    // "GET /path HTTP/1.1" gives the method and the target; the version is dropped.
    const auto words = juce::StringArray::fromTokens (lines[0], " ", {});
    Request request { words[0], words[1], {}, {} };

    for (int i = 1; i < lines.size(); ++i)
        request.headers.set (lines[i].upToFirstOccurrenceOf (":", false, false), lines[i].fromFirstOccurrenceOf (":", false, false).trim());

    // Such a client may hold its body back until it is told to go on.
    if (request.headers.containsKey ("Expect"))
        write (socket, "HTTP/1.1 100 Continue\r\n\r\n");

    // What came after the blank line already belongs to the body.
    bytes.erase (0, headLength + 4);

    // Without a Content-Length the value reads as 0, and no body is awaited.
    while ((juce::int64) bytes.size() < request.headers["Content-Length"].getLargeIntValue())
        if (! readMore())
            return {};

    request.body = std::move (bytes);
    return request;
}

void TestServer::run()
{
    // Destroying a socket would close it, so the silent ones are kept until the server stops.
    std::vector<std::unique_ptr<juce::StreamingSocket>> keptWaiting;

    while (! threadShouldExit())
    {
        if (listener.waitUntilReady (true, 10) != 1)
            continue;

        std::unique_ptr<juce::StreamingSocket> socket (listener.waitForNextConnection());
        const auto request = socket != nullptr ? read (*socket) : std::nullopt;

        if (! request)
            continue;

        {
            // Noted before the reply goes out, so a client that has its answer also finds its
            // request in getRequests.
            const juce::ScopedLock scope (lock);
            requests.push_back (*request);
        }

        // missingBytes only raises the promised length: a body of 10 with 5 missing announces 15,
        // and the closing connection cuts it short.
        if (const auto reply = handler (*request); reply.status == 0)
            keptWaiting.push_back (std::move (socket));
        else
            write (*socket, "HTTP/1.1 " + std::to_string (reply.status) + " Reply\r\nConnection: close\r\n"
                              "Content-Length: " + std::to_string (reply.body.size() + reply.missingBytes) + "\r\n"
                              + reply.headers.toStdString() + "\r\n" + reply.body);
    }
}

std::vector<std::pair<juce::String, std::string>> TestServer::Request::getFormFields() const
{
    const auto boundary = "--" + headers["Content-Type"].fromFirstOccurrenceOf ("boundary=", false, false).toStdString();
    std::vector<std::pair<juce::String, std::string>> fields;

    for (auto start = body.find (boundary); start != std::string::npos;)
    {
        const auto end = body.find ("\r\n" + boundary, start + boundary.size());

        if (end == std::string::npos)
            break;

        const auto content = body.find ("\r\n\r\n", start) + 4;
        const juce::String head (body.substr (start, content - start));
        fields.emplace_back (head.fromFirstOccurrenceOf ("name=\"", false, false).upToFirstOccurrenceOf ("\"", false, false),
                             body.substr (content, end - content));
        // Skips the CR LF, so start is at the next boundary. After the closing one no further end
        // is found, and the loop breaks.
        start = end + 2;
    }

    return fields;
}
