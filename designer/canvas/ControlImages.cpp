#include "designer/canvas/ControlImages.h"
#include "designer/canvas/GUIView.h"

void ControlImages::dropUnused (const juce::ValueTree&)                                { juce::ignoreUnused (canvas); }
void ControlImages::restore (const juce::ValueTree&)                                   {}
void ControlImages::replaceEverywhere (const juce::String&, const juce::String&)       {}
