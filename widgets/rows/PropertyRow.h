#pragma once

#include "widgets/rows/RowLook.h"
#include "widgets/rows/UndoStep.h"

/** A line of a property panel that edits one property of a node. What every row does alike stands here:
    it follows the tree, writes only at the user's gesture, and makes one named undo step of each gesture.

    An edit reaches the tree's listeners from inside the row's mouse handling: they may rebuild the panel only later. */
class PropertyRow : public juce::PropertyComponent,
                    private juce::ValueTree::Listener
{
public:
    struct Target
    {
        juce::ValueTree node; // may be invalid: the row then stores nothing
        juce::Identifier property;
        juce::String label;
    };

    ~PropertyRow() override;

    /** The user has pressed the mouse anywhere on the row; connect mode picks its parameter with this. */
    std::function<void()> onPress;

    /** Right before what the user's edit writes, inside its undo step. */
    std::function<void()> onEdit;

    /** For a value that is more than its property, or none: these replace the plain reading and writing.
        The writer runs inside the undo step. Call refresh() after setting the reader, and when its answer changes. */
    std::function<juce::var()> reader;
    std::function<void (const juce::var&)> writer;

    /** What to show while the node lacks the property. */
    void setValueWhenAbsent (const juce::var&);

    juce::var getStoredValue() const;

    /** What the user's edit does: a whole undo step, or a part of the gesture that is going on. */
    void commit (const juce::var& newValue);

    const juce::Identifier& getProperty() const noexcept    { return property; }
    juce::ValueTree getNode() const                         { return node; }

protected:
    explicit PropertyRow (const Target&, int height = 25);

    /** Edits between these two are one undo step. */
    void beginGesture();
    void endGesture();

    /** commit() for rows that write several properties. */
    void edit (const std::function<void()>& writes);

    /** Whether a change of this property of the node calls refresh(). */
    virtual bool shows (const juce::Identifier& changed) const    { return changed == property; }

private:
    struct PressListener final : public juce::MouseListener
    {
        explicit PressListener (PropertyRow& owner) : row (owner) {}
        void mouseDown (const juce::MouseEvent&) override;

        PropertyRow& row;
    };

    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;

    juce::SharedResourcePointer<RowLook> look;
    juce::ValueTree node;
    const juce::Identifier property;
    juce::var valueWhenAbsent;
    PressListener pressListener { *this };
    bool isInGesture = false;
    std::shared_ptr<UndoStep> gestureStep; // from the gesture's first edit on
};
