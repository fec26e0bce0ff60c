#include "export/playground/ForeignWindows.h"

#if JUCE_LINUX

#include "widgets/X11.h"

static std::vector<::Window> findChildren (juce::X11Symbols& xlib, ::Display* display, ::Window parent)
{
    ::Window root = 0, above = 0, *children = nullptr;
    unsigned int numChildren = 0;

    if (xlib.xQueryTree (display, parent, &root, &above, &children, &numChildren) == 0 || children == nullptr)
        return {};

    const std::vector found (children, children + numChildren);
    xlib.xFree (children);
    return found;
}

void hideForeignWindows (const juce::Component& editor)
{
    auto* xlib = findFrameworkXlib();
    auto* peer = editor.getPeer();

    if (xlib == nullptr || peer == nullptr)
        return;

    auto* display = juce::XWindowSystem::getInstance()->getDisplay();

    for (const auto host : findChildren (*xlib, display, (::Window) peer->getNativeHandle())) // the framework's
        for (const auto window : findChildren (*xlib, display, host))
            xlib->xUnmapWindow (display, window);
}

#else

void hideForeignWindows (const juce::Component&) {}

#endif
