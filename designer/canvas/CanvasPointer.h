#pragma once

class CanvasSelection;
class GUIView;

/** Editing with the mouse and the keys on the canvas itself: rubber band, moving the selection, nudging, the shortcuts. */
class CanvasPointer
{
public:
    CanvasPointer (GUIView& canvasToEdit, CanvasSelection& selectionToEdit) : canvas (canvasToEdit), selection (selectionToEdit) {}

    void mouseDown (const juce::MouseEvent&);
    void mouseDrag (const juce::MouseEvent&);
    void mouseUp (const juce::MouseEvent&);
    bool keyPressed (const juce::KeyPress&);
    void paste();

    /** Where pasted controls and those from the menu go: the place on the canvas or in a container that was pressed last. */
    juce::Point<int> lastPressPosition { 20, 20 };

    /** Empty unless one is being drawn. */
    juce::Rectangle<int> getRubberBand() const noexcept    { return rubberBand; }

private:
    enum class Gesture { none, moving, banding };

    bool shortcutPressed (juce::juce_wchar key);
    bool deletePressed();
    bool nudge (juce::Point<int> step);

    GUIView& canvas;
    CanvasSelection& selection;
    Gesture gesture = Gesture::none;
    juce::Rectangle<int> rubberBand;

    // The selected control that the mouse moves; the others follow it
    juce::Point<int> movedBy;
};
