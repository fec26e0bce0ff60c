#pragma once

/** What the user sees and does with the mouse, in any program's window. A plug-in's window is of another copy of the
    framework, so that this one knows nothing of its controls. */
namespace RealScreen
{
    juce::Image capture (juce::Rectangle<int> area);

    /** With the left button. */
    void drag (juce::Point<int> from, juce::Point<int> to);
}
