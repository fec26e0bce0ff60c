#include "tests/support/Messages.h"
#include "widgets/WindowEventWatch.h"

#if JUCE_LINUX

#include <X11/Xlib.h>

struct WindowEventWatchTests final : public juce::UnitTest
{
    WindowEventWatchTests() : UnitTest ("Events of the window system", "widgets") {}

    struct CountingWindow final : juce::Component
    {
        void paint (juce::Graphics& g) override
        {
            g.fillAll (juce::Colours::black);
            ++numPaints;
        }

        WindowEventWatch watch { *this };
        int numPaints = 0;
    };

    void runTest() override
    {
        beginTest ("an uncovered window is painted, though the event was read ahead and no other follows");

        auto* otherProgram = XOpenDisplay (nullptr);

        if (otherProgram == nullptr)
            return logMessage ("no display");

        CountingWindow window;
        window.setOpaque (true);
        window.setBounds (50, 50, 100, 100);
        window.addToDesktop (0);
        window.setVisible (true);
        expect (runMessagesUntil ([&] { return window.isShowing() && window.numPaints > 0; }));

        for (int i = 0; i < 3; ++i) // at first the window manager's events may help out
        {
            runMessages (50);
            const auto before = window.numPaints;

            XClearArea (otherProgram, reinterpret_cast<Window> (window.getWindowHandle()), 0, 0, 0, 0, True);
            XSync (otherProgram, False);
            juce::Desktop::getMousePosition(); // waits for an answer

            expect (runMessagesUntil ([&] { return window.numPaints > before; }));
        }

        XCloseDisplay (otherProgram);
    }
};

static WindowEventWatchTests windowEventWatchTests;

#endif
