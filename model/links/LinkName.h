#pragma once

#include <juce_core/juce_core.h>

/** What users read of a link id: "Filter Cutoff", "Synth Detune, layer 1" or "Visual EQ Band 2 Gain". */
juce::String getLinkName (const juce::String& linkID);
