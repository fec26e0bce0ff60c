#pragma once

#include "widgets/rows/RowTable.h"

// The look of the preset browser: rows of the project's DIALOGSTYLES node, in whatever section they are put

RowTable getPresetBrowserColourRows (const juce::ValueTree& styles);
RowTable getPresetBrowserLayoutRows (const juce::ValueTree& styles);
