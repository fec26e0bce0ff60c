#pragma once

#include "app/pages/Pages.h"

/** Divides the window among the bars, the page in its middle and the panels at its sides, as far as they are visible. */
void layOutWindow (juce::Rectangle<int> area, Pages&, AppNavigation::Page);
