#pragma once

class GUIView;

/** Copies and pastes controls on one canvas. */
class CanvasClipboard
{
public:
    explicit CanvasClipboard (GUIView& canvasToCopyOn) : canvas (canvasToCopyOn) {}

    void copy (const std::vector<juce::ValueTree>& controlNodes);

    /** The copies' common corner goes there, and they belong to the page or panel that lies there. Members that were copied
        with their container stay in that one's copy. */
    void paste (int x, int y);

private:
    GUIView& canvas;
    std::vector<juce::ValueTree> copied;
};
