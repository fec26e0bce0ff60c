#pragma once

/** What the user sees and does with the mouse, in any program's window. A plug-in's window is of another copy of the
    framework, so that this one knows nothing of its controls. */
namespace RealScreen
{
    /** Everything that covers the window's place is in it, too. What lies outside the screen is black, and the log says so. */
    juce::Image capture (const juce::Component& window);

    /** With the left button, wherever the window is and whatever covers it. */
    void drag (const juce::Component& window, juce::Point<int> from, juce::Point<int> to);

    /** Without a button. Events that the framework has read ahead wait until another one comes: this is one. */
    void moveMouse (const juce::Component& window, juce::Point<int> to);
}
