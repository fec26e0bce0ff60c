#pragma once

#include "widgets/rows/RowTable.h"

// Choices among what stands beside the control now

/** The tab that the control is on. */
RowSpec createContainerAssignmentProperty (const juce::ValueTree& control);

/** The panel that the control is on; for the kinds that can open a panel, the one they open. */
RowSpec createPanelAssignmentProperty (const juce::ValueTree& control);
