#include "designer/canvas/CanvasMenus.h"
#include "designer/canvas/GUIView.h"

void CanvasMenus::showAddMenu (GUIView&)                        {}
void CanvasMenus::showSelectionMenu (GUIView&)                  {}
