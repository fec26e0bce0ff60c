#include "widgets/WindowEventWatch.h"

#if JUCE_LINUX || JUCE_BSD

#include <X11/Xlib.h>
#include <X11/Xresource.h>
#include <X11/Xutil.h>
#undef KeyPress

#include <juce_gui_basics/native/juce_XWindowSystem_linux.h>

namespace
{
    /** Loaded as the framework does it: a plug-in must also load where there is no window system. */
    struct Xlib
    {
        template <typename Function>
        Function* find (const char* name)    { return reinterpret_cast<Function*> (library.getFunction (name)); }

        juce::DynamicLibrary library { "libX11.so.6" };
        decltype (XEventsQueued)* countEvents = find<decltype (XEventsQueued)> ("XEventsQueued");
        decltype (XSendEvent)* send = find<decltype (XSendEvent)> ("XSendEvent");
        decltype (XFlush)* flush = find<decltype (XFlush)> ("XFlush");
    };

    void wakeIfEventsWait (const Xlib& x, const juce::Component& window)
    {
        auto* display = juce::XWindowSystem::getInstance()->getDisplay();
        auto* peer = window.getPeer();

        if (display == nullptr || peer == nullptr || x.countEvents == nullptr || x.countEvents (display, QueuedAlready) == 0)
            return;

        XEvent empty {};
        empty.xclient.type = ClientMessage;
        empty.xclient.format = 32;
        empty.xclient.window = reinterpret_cast<::Window> (peer->getNativeHandle());

        x.send (display, empty.xclient.window, False, NoEventMask, &empty); // it comes back as new data
        x.flush (display);
    }
}

WindowEventWatch::WindowEventWatch (juce::Component& window)
    : everyFrame (&window, [&window, x = std::make_shared<Xlib>()] { wakeIfEventsWait (*x, window); })
{
}

#else

WindowEventWatch::WindowEventWatch (juce::Component&) {}

#endif
