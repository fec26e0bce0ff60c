#pragma once

#include "designer/tools/arranging/AlignmentToolbar.h"

class GUIView;

/** Carries the action out on the canvas's selection, as one undo step. The control that was selected first is the one that
    the others are aligned with. Too few controls for the action change nothing. */
void applyAlignmentAction (GUIView&, AlignmentToolbar::ActionType);
