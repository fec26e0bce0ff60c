#include "designer/canvas/CanvasMovement.h"
#include "designer/canvas/GUIView.h"

void CanvasMovement::positionChanged (const juce::ValueTree&)                                  { juce::ignoreUnused (canvas, isMovingOthers); }
void CanvasMovement::moveBy (const std::vector<juce::ValueTree>&, juce::Point<int>)            {}
