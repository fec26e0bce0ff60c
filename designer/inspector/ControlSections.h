#pragma once

#include "widgets/rows/RowTable.h"

class GUIView;

/** What the inspector shows of one control. A section without rows is left out. */
struct PropertyGroups
{
    juce::String kindLabel;
    RowTable general, style, control;
};

/** No rows for an LED, and for a node that is no control. */
PropertyGroups getGroupsFor (const juce::ValueTree& control, GUIView&);
