#pragma once

#include "widgets/rows/RowTable.h"

/** The rows of an OSC, LFO or ARP node; none for a node of another type. */
const RowTable& getModuleRows (const juce::Identifier& moduleType);
