#include "designer/canvas/CanvasPointer.h"
#include "designer/canvas/GUIView.h"

void CanvasPointer::mouseDown (const juce::MouseEvent&)         {}
void CanvasPointer::mouseDrag (const juce::MouseEvent&)         {}
void CanvasPointer::mouseUp (const juce::MouseEvent&)           {}
bool CanvasPointer::keyPressed (const juce::KeyPress&)          { juce::ignoreUnused (canvas); return false; }
