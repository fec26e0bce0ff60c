#pragma once

class GUIView;

/** Which controls are selected. The GUI node's selectedComp names the one of them that the inspector shows.

    Others know a selected control by its number; here it is the node itself, which stays the same when controls come and go.
    What is hidden stays selected, but has no frame, and nothing that the user does to the selection changes it.
*/
class CanvasSelection
{
public:
    explicit CanvasSelection (GUIView& canvasToSelectOn) : canvas (canvasToSelectOn) {}

    /** Makes it the only one, unless it is selected already; or adds or removes it. */
    void select (int compIndex, bool toggle);
    void selectAll();

    /** Those that the area covers or touches and a click could reach. */
    void selectWithin (juce::Rectangle<int> area);

    /** The inspector shows nothing then. */
    void clear();

    /** Selects what has come onto the canvas while it lived, and nothing else: the next key is meant for that. */
    class Addition
    {
    public:
        explicit Addition (CanvasSelection&);
        ~Addition();

    private:
        CanvasSelection& selection;
        const int numBefore;

        JUCE_DECLARE_NON_COPYABLE (Addition)
    };

    /** For a node that has left the interface. */
    void forget (const juce::ValueTree& node);

    // The canvas reports it when the controls have got other numbers, and when selectedComp has changed
    void renumbered();
    void inspectorChanged();

    bool contains (int compIndex) const;

    /** True also while the inspector shows a control that was not selected here. */
    bool isEmpty() const noexcept    { return selected.empty(); }

    /** In the order they were selected. Without any, the one that the inspector shows. */
    std::vector<juce::ValueTree> getNodes() const;
    std::vector<int> getValidCompIndices() const;

    /** Those that have a frame: without what a tab, a panel or a layer hides. */
    std::vector<juce::ValueTree> getShownNodes() const;

    /** Those of them that aren't locked. */
    std::vector<juce::ValueTree> getEditableNodes() const;

    /** Removes the editable ones, and with a container what is selected and only hidden by it. Undoable, in a transaction of this
        name.
    */
    void remove (const juce::String& transactionName);

    /** What controls take up together. */
    static juce::Rectangle<int> getArea (const std::vector<juce::ValueTree>& controlNodes);

private:
    std::vector<juce::ValueTree> filter (std::vector<juce::ValueTree> controlNodes,
                                         bool (*isWanted) (const juce::Component& control)) const;
    void inspectLastShown();

    GUIView& canvas;
    std::vector<juce::ValueTree> selected;
    juce::ValueTree inspected;
    bool isUsersChoice = true;
};
