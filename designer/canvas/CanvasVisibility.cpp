#include "designer/canvas/CanvasVisibility.h"
#include "designer/canvas/GUIView.h"

void CanvasVisibility::update()                                 { juce::ignoreUnused (canvas); }
void CanvasVisibility::togglePanel (const juce::String&, bool)  {}
void CanvasVisibility::buttonToggled (int, bool)                {}
void CanvasVisibility::labelToggled (int, bool)                 {}
void CanvasVisibility::staticImageToggled (int, bool)           {}
