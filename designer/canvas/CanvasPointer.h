#pragma once

class GUIView;

/** Editing with the mouse and the keys on the canvas itself: rubber band, moving the selection, nudging, the shortcuts. */
class CanvasPointer
{
public:
    explicit CanvasPointer (GUIView& canvasToEdit) : canvas (canvasToEdit) {}

    void mouseDown (const juce::MouseEvent&);
    void mouseDrag (const juce::MouseEvent&);
    void mouseUp (const juce::MouseEvent&);
    bool keyPressed (const juce::KeyPress&);

    /** Where pasted controls and those from the menu go. */
    juce::Point<int> lastPressPosition;

    /** Empty unless one is being drawn. */
    juce::Rectangle<int> getRubberBand() const noexcept    { return rubberBand; }

private:
    GUIView& canvas;
    juce::Rectangle<int> rubberBand;
};
