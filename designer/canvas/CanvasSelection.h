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

    /** Those that the area covers or touches. */
    void selectWithin (juce::Rectangle<int> area);

    /** The inspector shows nothing then. */
    void clear();

    /** For a node that has left the interface. */
    void forget (const juce::ValueTree& node);

    bool contains (int compIndex) const;

    /** True also while the inspector shows a control that was not selected here. */
    bool isEmpty() const noexcept    { return selected.empty(); }

    /** In the order they were selected. Without any, the one that the inspector shows. */
    std::vector<juce::ValueTree> getNodes() const;
    std::vector<int> getValidCompIndices() const;

    /** Without those that a tab, a panel or a layer hides. */
    std::vector<juce::ValueTree> getShownNodes() const;

    /** Undoable, in a transaction of this name. */
    void remove (const juce::String& transactionName);

    /** What controls take up together. */
    static juce::Rectangle<int> getArea (const std::vector<juce::ValueTree>& controlNodes);

private:
    GUIView& canvas;
    std::vector<juce::ValueTree> selected;
};
