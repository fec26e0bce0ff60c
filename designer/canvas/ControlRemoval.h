#pragma once

class CanvasControls;
class GUIView;
class LayerTree;

/** Keeps the canvas right when controls leave the interface, and when an undo brings them back. */
class ControlRemoval
{
public:
    ControlRemoval (GUIView& canvasToTidy, CanvasControls& controlsOnIt, LayerTree& theirLayers)
        : canvas (canvasToTidy), controls (controlsOnIt), layers (theirLayers)
    {
    }

    void nodeRemoved (const juce::ValueTree& node);

    /** Removes controls as part of the undo step that is open. */
    void remove (const std::vector<juce::ValueTree>& controlNodes);

    /** Numbers and places what is left. After an undo or redo, which may remove hundreds, once for all of them. */
    void tidy();

    /** For a control that undo or redo has added: it appears once that is done. */
    void nodeReturned (const juce::ValueTree& node)    { returned.push_back (node); }

    void loadReturned();

private:
    void removeLayers();

    GUIView& canvas;
    CanvasControls& controls;
    LayerTree& layers;
    std::vector<juce::ValueTree> removed, returned;
    bool isRemovingMany = false;
};
