#include "designer/canvas/ControlCreation.h"
#include "designer/canvas/GUIView.h"

juce::ValueTree ControlCreation::create (NewControl, int, int)          { return {}; }
void ControlCreation::add (juce::ValueTree, const juce::String&)        {}
void ControlCreation::addCopy (juce::ValueTree)                         {}
void ControlCreation::duplicate (int)                                   { juce::ignoreUnused (canvas); }
