#include "tests/support/RealScreen.h"

#if JUCE_LINUX

#include "tests/support/Messages.h"
#include "tests/support/TestPictures.h"

#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace
{
    struct Connection
    {
        ~Connection()    { XCloseDisplay (display); }

        Window findChildAt (Window window, juce::Point<int> position) const
        {
            for (;;)
            {
                int x, y;
                Window child = 0;
                XTranslateCoordinates (display, root, window, position.x, position.y, &x, &y, &child);

                if (child == 0)
                    return window;

                window = child;
            }
        }

        void send (Window window, int type, long mask, juce::Point<int> position, unsigned int buttonsDown) const
        {
            XEvent event {};
            auto& button = event.xbutton; // a movement is laid out alike
            button.type = type;
            button.window = window;
            button.root = root;
            button.x_root = position.x;
            button.y_root = position.y;
            button.state = buttonsDown;
            button.same_screen = True;

            if (type != MotionNotify)
                button.button = Button1;

            Window child;
            XTranslateCoordinates (display, root, window, position.x, position.y, &button.x, &button.y, &child);
            XSendEvent (display, window, False, mask, &event);
            XSync (display, False); // the event is on its way to the window, however busy the machine is
            runMessages (30);
        }

        Display* const display = XOpenDisplay (nullptr);
        const Window root = DefaultRootWindow (display);
    };
}

juce::Image RealScreen::capture (const juce::Component& window)
{
    const Connection connection;
    const auto area = window.getScreenBounds();
    const auto shown = area.getIntersection ({ DisplayWidth (connection.display, 0), DisplayHeight (connection.display, 0) });
    juce::Image image (juce::Image::RGB, area.getWidth(), area.getHeight(), true);

    if (static bool hasComplained = false; shown != area && ! std::exchange (hasComplained, true))
        juce::Logger::writeToLog ("The screen is too small: the window at " + area.toString() + " isn't wholly on it");

    if (shown.isEmpty()) // the server has no picture of what lies outside
        return image;

    auto* pixels = XGetImage (connection.display, connection.root, shown.getX(), shown.getY(),
                              (unsigned int) shown.getWidth(), (unsigned int) shown.getHeight(), AllPlanes, ZPixmap);
    const auto offset = shown.getPosition() - area.getPosition();

    for (int y = 0; y < shown.getHeight(); ++y)
        for (int x = 0; x < shown.getWidth(); ++x)
            image.setPixelAt (offset.x + x, offset.y + y, juce::Colour ((juce::uint32) XGetPixel (pixels, x, y) | 0xff000000));

    XDestroyImage (pixels);
    return image;
}

void RealScreen::moveMouse (const juce::Component& window, juce::Point<int> to)
{
    const Connection connection;
    const auto place = window.getScreenPosition() + to;
    connection.send (connection.findChildAt ((Window) window.getWindowHandle(), place), MotionNotify, PointerMotionMask, place, 0);
}

void RealScreen::drag (const juce::Component& window, juce::Point<int> from, juce::Point<int> to)
{
    const Connection connection;
    const auto origin = window.getScreenPosition();
    const auto target = connection.findChildAt ((Window) window.getWindowHandle(), origin + from); // keeps the mouse until the button is up
    connection.send (target, MotionNotify, PointerMotionMask, origin + from, 0);
    connection.send (target, ButtonPress, ButtonPressMask, origin + from, 0);

    for (int step = 1; step <= 5; ++step)
        connection.send (target, MotionNotify, PointerMotionMask, origin + from + (to - from) * step / 5, Button1Mask);

    connection.send (target, ButtonRelease, ButtonReleaseMask, origin + to, Button1Mask);
}

#endif
