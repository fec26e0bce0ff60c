#pragma once

// Xlib, and what the framework calls of it, for the few sources that mend how the two work together. Linux only.
// No macro of Xlib may reach a header of ours.

#include <X11/XKBlib.h>
#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xresource.h>
#include <X11/Xcursor/Xcursor.h>
#include <X11/Xutil.h>
#include <X11/cursorfont.h>
#include <X11/extensions/XShm.h>
#include <X11/extensions/Xinerama.h>
#include <X11/extensions/Xrandr.h>
#include <X11/keysym.h>

constexpr int keyPressEvent = KeyPress;
#undef KeyPress
#undef SIZEOF

#include <juce_gui_basics/native/juce_XWindowSystem_linux.h>
#include <juce_gui_basics/native/juce_XSymbols_linux.h>

/** Functions that the framework doesn't use. Loaded as it does it: a plug-in must also load where there is no window system. */
class Xlib
{
public:
    template <typename Function>
    Function* find (const char* name)    { return reinterpret_cast<Function*> (library.getFunction (name)); }

private:
    juce::DynamicLibrary library { "libX11.so.6" };
};

/** The framework's own, which it calls through pointers that may be replaced. Null without a display. */
inline juce::X11Symbols* findFrameworkXlib()
{
    // this loads them, and would undo whatever was replaced before
    return juce::XWindowSystem::getInstance()->getDisplay() != nullptr ? juce::X11Symbols::getInstance() : nullptr;
}
