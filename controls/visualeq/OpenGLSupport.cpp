#include "controls/visualeq/OpenGLSupport.h"

namespace Vantrel::GUI
{

#if JUCE_LINUX || JUCE_BSD

namespace
{
    /** Looks for a double-buffered colour format, as the framework will, over a connection of its own. */
    bool displayHasOpenGL()
    {
        juce::DynamicLibrary x11 ("libX11.so.6"), gl ("libGL.so.1");

        const auto openDisplay  = reinterpret_cast<void* (*) (const char*)> (x11.getFunction ("XOpenDisplay"));
        const auto closeDisplay = reinterpret_cast<int (*) (void*)> (x11.getFunction ("XCloseDisplay"));
        const auto freeMemory   = reinterpret_cast<int (*) (void*)> (x11.getFunction ("XFree"));
        const auto screenOf     = reinterpret_cast<int (*) (void*)> (x11.getFunction ("XDefaultScreen"));
        const auto hasExtension = reinterpret_cast<int (*) (void*, int*, int*)> (gl.getFunction ("glXQueryExtension"));
        const auto chooseFormat = reinterpret_cast<void* (*) (void*, int, const int*, int*)> (gl.getFunction ("glXChooseFBConfig"));

        if (openDisplay == nullptr || closeDisplay == nullptr || freeMemory == nullptr
             || screenOf == nullptr || hasExtension == nullptr || chooseFormat == nullptr)
            return false;

        auto* display = openDisplay (nullptr);

        if (display == nullptr)
            return false;

        int ignored = 0, numFormats = 0;
        void* formats = nullptr;

        if (hasExtension (display, &ignored, &ignored) != 0)
        {
            constexpr int doubleBuffer = 5, redSize = 8, greenSize = 9, blueSize = 10, alphaSize = 11, depthSize = 12;
            const int wanted[] { doubleBuffer, 1, redSize, 8, greenSize, 8, blueSize, 8, alphaSize, 8, depthSize, 16, 0 };
            formats = chooseFormat (display, screenOf (display), wanted, &numFormats);
        }

        if (formats != nullptr)
            freeMemory (formats);

        closeDisplay (display);
        return numFormats > 0;
    }
}

bool canAttachOpenGL()
{
    static const auto available = displayHasOpenGL();
    return available;
}

#else

bool canAttachOpenGL()    { return true; }

#endif

} // namespace Vantrel::GUI
