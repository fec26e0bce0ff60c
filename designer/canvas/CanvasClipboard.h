#pragma once

class GUIView;

/** Copies and pastes controls, also as interface templates. */
class CanvasClipboard
{
public:
    explicit CanvasClipboard (GUIView& canvasToCopyOn) : canvas (canvasToCopyOn) {}

    void copySelection();
    void paste (int x, int y);

    void saveSelectionAsTemplate();
    void pasteTemplate (juce::ValueTree templateTree, juce::Point<int> position);

private:
    GUIView& canvas;
    juce::ValueTree copied;
};
