#pragma once

class GUIView;

/** Which controls are selected. The GUI node's selectedComp names the one that the inspector shows. */
class CanvasSelection
{
public:
    explicit CanvasSelection (GUIView& canvasToSelectOn) : canvas (canvasToSelectOn) {}

    void select (int compIndex, bool toggle);
    void selectAll();
    void clear();

    bool contains (int compIndex) const;

    /** Only numbers that belong to a control, in the order they were selected. */
    std::vector<int> getValidCompIndices() const;

private:
    GUIView& canvas;
    std::vector<int> compIndices; // in the order added; may hold numbers whose control has gone
};
