#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

/** Sees to it that no event of the window system is left lying. One for a program's or a plug-in's window serves all its others too.

    On Linux the framework looks for events only when its connection has new data. Whatever waits for an answer there, as
    closing a dialog does, reads ahead: the request to repaint, or a click, would then wait until the mouse moves. */
class WindowEventWatch
{
public:
    explicit WindowEventWatch (juce::Component& window);

private:
    juce::VBlankAttachment everyFrame;
};
