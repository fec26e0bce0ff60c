#pragma once

/** What came back for a request. */
struct WebReply
{
    int status = 0;          // of HTTP; 0 when nobody answered
    bool isComplete = false; // false when the body was cut off or is longer than allowed
    juce::MemoryBlock body {};
    bool wasHeldBack = false; // nothing was sent: others could have read the request's secret on the way
    bool wasBrokenOff = false; // nobody answered, though some of the request's body was sent

    bool wasAnswered() const noexcept    { return status != 0; }

    /** The whole body came, with a status of 2xx. */
    bool isGood() const noexcept    { return isComplete && status >= 200 && status < 300; }

    juce::String getText() const;
    bool isHtml() const    { return getText().trimStart().startsWithChar ('<'); }

    /** Void when the body isn't whole or isn't JSON. */
    juce::var getJson() const;
};

/** One request to a web service, which may answer anything or nothing. Only http and https addresses are asked. */
struct WebRequest
{
    using ShouldStop = std::function<bool()>;

    juce::URL url;           // with data or a file to upload it is a POST, else a GET
    juce::String headers {}; // lines that each end in CR LF
    int timeoutMs = 15000;   // for connecting, and for silence after that
    int maxRedirects = 0;    // leave at 0 when the headers hold a secret: they would go along
    bool isForm = false;     // the address's parameters travel in the body
    bool holdsSecret = false; // sent only to an address where nobody can read it on the way
    juce::int64 maxBytes = 4 * 1024 * 1024;
    std::function<void (double fraction)> onProgress {}; // on another thread, and only when the body's length is known

    /** Waits for the reply, so never on the message thread; ends soon after shouldStop says so, as if nobody had answered. */
    WebReply send (const ShouldStop&) const;

    /** The same, but the body goes into the stream; a stream that refuses makes the reply incomplete. */
    WebReply download (juce::OutputStream& target, const ShouldStop&) const;
};
