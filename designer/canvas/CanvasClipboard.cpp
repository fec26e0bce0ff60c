#include "designer/canvas/CanvasClipboard.h"
#include "designer/canvas/GUIView.h"

void CanvasClipboard::copySelection()                                       { juce::ignoreUnused (canvas); }
void CanvasClipboard::paste (int, int)                                      {}
void CanvasClipboard::saveSelectionAsTemplate()                             {}
void CanvasClipboard::pasteTemplate (juce::ValueTree, juce::Point<int>)     {}
