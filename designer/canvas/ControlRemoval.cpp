#include "designer/canvas/ControlRemoval.h"
#include "designer/canvas/GUIView.h"

void ControlRemoval::nodeRemoved (const juce::ValueTree&)     { juce::ignoreUnused (canvas); }
void ControlRemoval::nodeReturned (const juce::ValueTree&)    {}
void ControlRemoval::loadReturnedControls()                   {}
void ControlRemoval::clearAll()                               {}
