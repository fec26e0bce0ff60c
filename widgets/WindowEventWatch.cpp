#include "widgets/WindowEventWatch.h"

#if JUCE_LINUX || JUCE_BSD

#include "widgets/X11.h"

namespace
{
    struct EventQueue
    {
        Xlib x;
        decltype (XEventsQueued)* countEvents = x.find<decltype (XEventsQueued)> ("XEventsQueued");
        decltype (XSendEvent)* send = x.find<decltype (XSendEvent)> ("XSendEvent");
        decltype (XFlush)* flush = x.find<decltype (XFlush)> ("XFlush");
    };

    void wakeIfEventsWait (const EventQueue& queue, const juce::Component& window)
    {
        auto* display = juce::XWindowSystem::getInstance()->getDisplay();
        auto* peer = window.getPeer();

        if (display == nullptr || peer == nullptr || queue.countEvents == nullptr || queue.countEvents (display, QueuedAlready) == 0)
            return;

        XEvent empty {};
        empty.xclient.type = ClientMessage;
        empty.xclient.format = 32;
        empty.xclient.window = reinterpret_cast<::Window> (peer->getNativeHandle());

        queue.send (display, empty.xclient.window, False, NoEventMask, &empty); // it comes back as new data
        queue.flush (display);
    }
}

WindowEventWatch::WindowEventWatch (juce::Component& window)
    : everyFrame (&window, [&window, queue = std::make_shared<EventQueue>()] { wakeIfEventsWait (*queue, window); })
{
}

#else

WindowEventWatch::WindowEventWatch (juce::Component&) {}

#endif
