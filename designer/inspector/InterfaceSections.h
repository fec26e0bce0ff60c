#pragma once

#include "widgets/rows/RowTable.h"

// Both are rows of the GUI node

/** Grid and snapping. */
RowTable getEditorSettingsRows();

/** Size and background. */
RowTable getInterfaceRows();
