#pragma once

namespace GUIDesignerUtilities
{
    /** Aligns a drag with the designer's grid, as the GUI node sets it up; holding Alt suspends that. What is moved as a whole
        keeps its size; otherwise only the edges of the zone go to grid lines, and all others stay, also off the grid.
    */
    juce::Rectangle<int> snapToGrid (juce::Rectangle<int> bounds, const juce::ValueTree& guiTree, juce::ResizableBorderComponent::Zone);

    /** The grid line nearest to a coordinate; halfway between two, the one an even number of steps from the offset. */
    int snapCoordinate (int value, int step, int offset);
}
