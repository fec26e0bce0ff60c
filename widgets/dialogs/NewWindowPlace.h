#pragma once

/** Call for a dialog that has just been placed and shown.

    On X11 a window is born one pixel large in the screen's corner. A slow window manager reports that when the dialog has its
    real bounds already, and the framework's first paint makes the report come true: a modal dialog that nobody can see.
    Likewise an alert may fall back to its size before it got its fields and buttons.
    For the window's first seconds, this undoes a jump into the corner, or to a smaller size, that no mouse has made. */
void holdNewWindowInPlace (juce::Component& window);
