#pragma once

class GUIView;

/** Which controls are selected. The GUI node's selectedComp names the one that the inspector shows.

    Others know a selected control by its number; here it is the node itself, which stays the same when controls come and go.
*/
class CanvasSelection
{
public:
    explicit CanvasSelection (GUIView& canvasToSelectOn) : canvas (canvasToSelectOn) {}

    /** Makes it the only one, unless it is selected already; or adds or removes it. */
    void select (int compIndex, bool toggle);
    void selectAll();
    void clear()    { selected.clear(); }

    bool contains (int compIndex) const;

    /** In the order they were selected. Without any, the one that the inspector shows. */
    std::vector<int> getValidCompIndices() const;

private:
    GUIView& canvas;
    std::vector<juce::ValueTree> selected; // may hold controls that have gone
};
