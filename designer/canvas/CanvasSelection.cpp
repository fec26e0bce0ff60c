#include "designer/canvas/CanvasSelection.h"
#include "designer/canvas/GUIView.h"

void CanvasSelection::select (int, bool)                        {}
void CanvasSelection::selectAll()                               {}
void CanvasSelection::clear()                                   { compIndices.clear(); }
bool CanvasSelection::contains (int compIndex) const            { return std::find (compIndices.begin(), compIndices.end(), compIndex) != compIndices.end(); }
std::vector<int> CanvasSelection::getValidCompIndices() const   { juce::ignoreUnused (canvas); return compIndices; }
