#pragma once

class DesignControl;
class GUIView;

/** Moves together what belongs together: the selection, and the members of panels and tabs with their container.

    A design control stands where its node was before the change, and so tells how far that has moved.
*/
class CanvasMovement
{
public:
    explicit CanvasMovement (GUIView& canvasToMoveOn) : canvas (canvasToMoveOn) {}

    /** A control's x or y has changed, by whatever cause: places it and takes along what moves with it. */
    void positionChanged (juce::ValueTree controlNode);

    /** Moves these controls and what stands on the containers among them, each exactly once. Opens no transaction. */
    void moveBy (const std::vector<juce::ValueTree>& controlNodes, juce::Point<int> delta);

    /** The same with the mouse or the keys: they leave enough of each control in the interface to grab it again. Returns how far
        all have moved.
    */
    juce::Point<int> dragBy (const std::vector<juce::ValueTree>& controlNodes, juce::Point<int> delta);

    /** Puts a control there, as a drag does at each step, within the same limits; what moves with it goes as far. Opens no
        transaction.
    */
    void moveTo (const juce::ValueTree& controlNode, juce::Point<int> position);

    /** For an edit that only resizes: nothing goes along, although an edge at the left or top moves the control's position. */
    void resizeAlone (const std::function<void()>& edit);

private:
    void place (DesignControl&) const;
    juce::StringArray getLockedLayers() const;
    std::vector<juce::ValueTree> getMovingWith (const juce::ValueTree&, const juce::StringArray& lockedLayers) const;
    std::vector<juce::ValueTree> getMoving (const std::vector<juce::ValueTree>& controlNodes) const;
    juce::Point<int> keepWithinReach (const std::vector<juce::ValueTree>& moving, juce::Point<int> delta) const;
    void addMembers (std::vector<juce::ValueTree>& moving, const juce::StringArray& lockedLayers) const;
    void write (const std::vector<juce::ValueTree>& nodes, juce::Point<int> delta);

    GUIView& canvas;
    bool isWriting = false, isResizing = false;
};
