#pragma once

class GUIView;

/** Copies and pastes controls on one canvas. */
class CanvasClipboard
{
public:
    explicit CanvasClipboard (GUIView& canvasToCopyOn) : canvas (canvasToCopyOn) {}

    void copy (const std::vector<juce::ValueTree>& controlNodes);

    /** The copies' common corner goes there. */
    void paste (int x, int y);

private:
    GUIView& canvas;
    std::vector<juce::ValueTree> copied;
};
