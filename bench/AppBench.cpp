#include "app/MainComponent.h"
#include "bench/Bench.h"
#include "bench/RunningProgram.h"
#include "library/templates/NewProjects.h"
#include "model/interface/InterfaceTree.h"

namespace
{
    /** From one page to another and back, each painted, with 500 controls on the canvas. */
    double switchPages()
    {
        auto project = createGreenDefaultAppState();
        auto gui = project.getChildWithName (IDs::GUI);

        juce::DocumentWindow window { "Vantrel", juce::Colours::black, juce::DocumentWindow::allButtons };
        MainComponent main { project, window };

        for (int i = 0; i < 500; ++i)
            main.getDesigner().getCanvas().createKnob (25 * (i % 40), 45 * (i / 40));

        window.setContentNonOwned (&main, true);
        window.setVisible (true);
        juce::Image screen { juce::Image::RGB, main.getWidth(), main.getHeight(), true };

        const auto show = [&] (AppNavigation::Page page)
        {
            main.setPage (page);
            juce::Graphics g { screen };
            main.paintEntireComponent (g, true);
        };

        show (AppNavigation::guiDesignerPage); // builds pictures that stay

        return Benchmark::milliseconds (10, [&show]
        {
            show (AppNavigation::settingsPage);
            show (AppNavigation::guiDesignerPage);
        }) / 2.0;
    }

    Benchmark switchPage { "app/switch-page", "ms", switchPages };
}

#if JUCE_LINUX

#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace
{
    unsigned long readPixel (Display* display, int x, int y)
    {
        auto* image = XGetImage (display, DefaultRootWindow (display), x, y, 1, 1, AllPlanes, ZPixmap);
        const auto pixel = XGetPixel (image, 0, 0);
        XDestroyImage (image);
        return pixel;
    }

    /** Until the middle of the screen, where the window opens, is neither what was there before nor a window's bare black. */
    double waitForFirstPaint (const RunningProgram& program)
    {
        auto* display = XOpenDisplay (nullptr);

        if (display == nullptr)
            return 0.0;

        const auto x = DisplayWidth (display, 0) / 2 + 200, y = DisplayHeight (display, 0) / 2 + 200;
        const auto before = readPixel (display, x, y);

        while (program.getAgeMs() < 10000.0)
        {
            const auto pixel = readPixel (display, x, y);

            if (pixel != before && pixel != 0)
                break;

            juce::Thread::sleep (1);
        }

        XCloseDisplay (display);
        return program.getAgeMs();
    }

    double measureFirstPaint()
    {
        const RunningProgram program;
        return waitForFirstPaint (program);
    }

    double measurePrivateMemory()
    {
        const RunningProgram program;
        waitForFirstPaint (program);
        juce::Thread::sleep (2000);
        int kilobytes = 0;

        for (const auto& line : program.readStatus ("smaps_rollup"))
            if (line.startsWith ("Private_"))
                kilobytes += line.fromFirstOccurrenceOf (":", false, false).getIntValue();

        return kilobytes / 1024.0;
    }

    double measureIdle()
    {
        const RunningProgram program;
        waitForFirstPaint (program);
        juce::Thread::sleep (2000);

        const auto getTicks = [&program]
        {
            const auto fields = juce::StringArray::fromTokens (
                program.readStatus ("stat")[0].fromLastOccurrenceOf (")", false, false), " ", {});
            return fields[12].getIntValue() + fields[13].getIntValue(); // user and system time
        };

        constexpr int seconds = 5;
        const auto before = getTicks();
        juce::Thread::sleep (1000 * seconds);
        return 100.0 * (getTicks() - before) / (double) (seconds * sysconf (_SC_CLK_TCK));
    }

    Benchmark firstPaint { "app/first-paint", "ms", measureFirstPaint };
    Benchmark privateMemory { "app/private-memory", "MB", measurePrivateMemory, 1 };
    Benchmark idle { "app/idle", "% of a core", measureIdle, 1 };
}

#endif
