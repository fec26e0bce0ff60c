#pragma once

/** Gives the computer keyboard to a component that was clicked: call it from mouseUp.

    Some window managers give the keyboard to the host's window at every click. When it comes back a moment later, the
    framework hands it to whatever had it before the click. */
void takeFocusAfterClick (juce::Component&);
