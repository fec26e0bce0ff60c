#pragma once

class GUIView;

/** The canvas's two context menus. */
namespace CanvasMenus
{
    /** For the empty canvas. */
    void showAddMenu (GUIView&);

    /** For the selection. */
    void showSelectionMenu (GUIView&);
}
