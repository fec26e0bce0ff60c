#pragma once

#include "designer/tools/arranging/AlignmentToolbar.h"

std::unique_ptr<juce::Drawable> createAlignmentIcon (AlignmentToolbar::ActionType);
