#pragma once

/*  Where controls stand in a designed interface. */

/** Of an interface and of a control, in either direction. A file can name any size, and no memory holds its picture. */
constexpr int largestInterfaceSize = 8192;

/** What users can type for a control's x and y. */
constexpr int lowestTypedPlace = -999, highestTypedPlace = 9999;

/** Empty for a GUI node without a size. */
juce::Rectangle<int> getInterfaceArea (const juce::ValueTree& gui);

/** Older projects name the size differently. */
juce::Rectangle<int> getControlBounds (const juce::ValueTree& controlNode);

/** Moves and shrinks a control into the interface; it needn't be a child of it yet. Labels, pads, panels and browsers may
    hang over the edge and stay as they are. Not from a listener that hears of the control's size: undo would go wrong.
*/
void keepInsideInterface (juce::ValueTree controlNode, const juce::ValueTree& gui, juce::UndoManager*);

/** Moves controls that aren't in the interface yet, all alike, until as much as possible of those kinds is inside. */
void moveIntoInterface (std::vector<juce::ValueTree> controlNodes, const juce::ValueTree& gui);
