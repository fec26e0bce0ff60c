#include "designer/canvas/CanvasDrops.h"
#include "designer/canvas/GUIView.h"

bool CanvasDrops::accepts (const juce::var&)                                        { return false; }
void CanvasDrops::drop (const juce::var&, juce::Point<int>)                         { juce::ignoreUnused (canvas); }
void CanvasDrops::addComponentToTab (int, int, int)                                 {}
void CanvasDrops::addAssetToPanel (const juce::String&, int, int, int)              {}
