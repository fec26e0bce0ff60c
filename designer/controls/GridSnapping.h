#pragma once

namespace GUIDesignerUtilities
{
    /** Aligns the bounds with the designer's grid, as the GUI node sets it up; holding Alt suspends that.
        isMove: the whole control moves and keeps its size. Otherwise an edge is dragged, and the size becomes whole steps.
    */
    juce::Rectangle<int> snapToGrid (juce::Rectangle<int> bounds, const juce::ValueTree& guiTree, bool isMove);

    /** The same for what has more than one edge to drag: puts that onto the grid, and the one opposite stays. In a direction
        in which the zone has no edge, or both, it is a move.
    */
    juce::Rectangle<int> snapDraggedEdges (juce::Rectangle<int> bounds, const juce::ValueTree& guiTree,
                                           juce::ResizableBorderComponent::Zone zone);

    /** The grid line nearest to a coordinate; halfway between two, the one an even number of steps from the offset. */
    int snapCoordinate (int value, int step, int offset);
}
