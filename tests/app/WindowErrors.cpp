#include "tests/support/TestProgram.h"

#if JUCE_LINUX

#include <X11/Xlib.h>

/** As the framework does in a program of its own: a question about a window that has just closed doesn't end it. */
void TestProgram::ignoreWindowErrors()    { XSetErrorHandler ([] (Display*, XErrorEvent*) { return 0; }); }

#else

void TestProgram::ignoreWindowErrors() {}

#endif
