#pragma once

/** Call before a plug-in's editor goes. On Linux the framework hands the plug-in's own window to the desktop before the plug-in
    deletes it. Were it still shown, the window manager would take it for a new one, and some keep an empty frame of it in front
    of everything. */
void hideForeignWindows (const juce::Component& editor);
