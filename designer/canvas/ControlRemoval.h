#pragma once

class GUIView;

/** Keeps the canvas right when controls leave the interface, and when an undo brings them back. */
class ControlRemoval
{
public:
    explicit ControlRemoval (GUIView& canvasToTidy) : canvas (canvasToTidy) {}

    void nodeRemoved (const juce::ValueTree& node);

    /** For a control that undo or redo has added: it appears once that is done. */
    void nodeReturned (const juce::ValueTree& node);
    void loadReturnedControls();

    /** Removes everything, without undo. */
    void clearAll();

private:
    GUIView& canvas;
    std::vector<juce::ValueTree> returned;
};
