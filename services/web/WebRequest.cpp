/*
 * Sends one HTTP request and collects the reply while the caller can still stop it. A reader
 * thread connects and copies the body into the target; the calling thread polls shouldStop,
 * cancels the stream when asked, and joins the reader before it looks at the reply. send is
 * download into memory.
 */
#include "services/web/WebRequest.h"

#include "services/JsonText.h"
#include "services/TextDecoding.h"
#include "services/web/WebAddress.h"

#include <thread>

#if JUCE_LINUX
 #include <csignal>
#endif

namespace
{
    struct SendingWatch final : juce::WebInputStream::Listener
    {
        bool postDataSendProgress (juce::WebInputStream&, int numSent, int) override
        {
            // Stays true once set; returning true lets the upload go on.
            hasBegun = hasBegun || numSent > 0;
            return true;
        }

        bool hasBegun = false;
    };

    void receive (juce::WebInputStream& stream, juce::OutputStream& target, const WebRequest& request, WebReply& reply)
    {
        SendingWatch sending;

        if (! stream.connect (&sending) || stream.getStatusCode() < 200) // "100 Continue" is no answer
        {
            reply.wasBrokenOff = sending.hasBegun || stream.getStatusCode() > 0;
            return;
        }

        reply.status = stream.getStatusCode();
        std::vector<char> block (65536);

        // Room is what maxBytes still allows. With 100,000 allowed, a first block of 65,536 leaves
        // 34,464; if the next has 40,000, only 34,464 are written and the reply stays incomplete.
        // A body of exactly maxBytes is complete.
        for (auto room = request.maxBytes;;)
        {
            const juce::int64 numRead = stream.read (block.data(), (int) block.size());

            if (numRead <= 0)
                break;

            if (! target.write (block.data(), (size_t) std::min (numRead, room)) || numRead > room)
                return;

            room -= numRead;

            if (request.onProgress != nullptr && stream.getTotalLength() > 0)
                request.onProgress ((double) stream.getPosition() / (double) stream.getTotalLength());
        }

        // A negative length means that the server named none; then only the stream's error state
        // can tell a body that was cut off.
        const auto promised = stream.getTotalLength();
        reply.isComplete = ! stream.isError() && (promised < 0 || stream.getPosition() >= promised);
    }

    /** On Linux a cancelled stream sleeps on until its time is up, unless a signal ends the sleep. */
    void wake ([[maybe_unused]] std::thread& reader)
    {
       #if JUCE_LINUX
        // SIGURG is ignored by default and would interrupt nothing, so it needs a handler, even an
        // empty one. It is installed once, for the whole process.
        [[maybe_unused]] static const auto before = std::signal (SIGURG, [] (int) {});
        pthread_kill (reader.native_handle(), SIGURG);
       #endif
    }
}

juce::String WebReply::getText() const    { return decodeText (body.getData(), body.getSize()); }
juce::var WebReply::getJson() const       { return isComplete ? parseJson (getText()) : juce::var(); }

WebReply WebRequest::send (const ShouldStop& shouldStop) const
{
    juce::MemoryOutputStream body;
    auto reply = download (body, shouldStop);
    // The body holds whatever arrived, even when the reply is incomplete.
    reply.body = body.getMemoryBlock();
    return reply;
}

WebReply WebRequest::download (juce::OutputStream& target, const ShouldStop& shouldStop) const
{
    const auto address = url.toString (false);

    // shouldStop is called without a test, so it must not be empty.
    if (! isWebAddress (address) || shouldStop())
        return {};

    if (holdsSecret && ! isPrivateAddress (address))
        return { .wasHeldBack = true };

    juce::WebInputStream stream (url, isForm);
    stream.withExtraHeaders (headers).withConnectionTimeout (timeoutMs).withNumRedirectsToFollow (maxRedirects);

    // The stream blocks, so another thread reads it while this one watches for the stop.
    WebReply reply;
    juce::WaitableEvent done (true);

    // The thread uses this function's locals by reference, so no path may return before the join.
    std::thread reader ([&]
    {
        receive (stream, target, *this, reply);
        done.signal();
    });

    auto wasStopped = false;

    // After the cancel the loop goes on until the reader is done, and signals it each time round:
    // one signal could arrive just before the sleep and be lost.
    while (! done.wait (20))
    {
        if (! wasStopped && shouldStop())
        {
            wasStopped = true;
            stream.cancel();
        }

        if (wasStopped)
            wake (reader);
    }

    reader.join();
    return wasStopped ? WebReply() : reply;
}
