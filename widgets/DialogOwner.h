#pragma once

/** Dialogs that open while this exists belong to the window: the window manager keeps them above it, doesn't tile them, and
    lists them with it. A plug-in's belong to the host's window around its editor.

    On Linux the framework names no owner. */
class DialogOwner
{
public:
    explicit DialogOwner (juce::Component& window);
    ~DialogOwner();

private:
    [[maybe_unused]] juce::Component& window;

    JUCE_DECLARE_NON_COPYABLE (DialogOwner)
};
