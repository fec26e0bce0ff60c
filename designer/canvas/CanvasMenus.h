#pragma once

class GUIView;

/** The canvas's two context menus. */
namespace CanvasMenus
{
    /** For the empty canvas. New and pasted controls go to the position. */
    void showAddMenu (GUIView&, juce::Point<int> position);

    /** For the selection. Shows nothing without one. */
    void showSelectionMenu (GUIView&);
}
