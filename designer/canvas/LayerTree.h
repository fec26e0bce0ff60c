#pragma once

/** The layers of the interface and their groups, as the GUI node's LAYERS child holds them. The first layer is the frontmost.

    An index means a layer's place among all layers, whatever group they are in. Only moving a control to another layer can be
    undone. Who changes what is shown calls GUIView::updateComponentVisibility() afterwards.
*/
class LayerTree
{
public:
    explicit LayerTree (juce::ValueTree gui) : guiState (std::move (gui)) {}

    /** Makes sure that there is a layer; controls without one go there. */
    void initialize();

    std::vector<juce::ValueTree> getLayers() const;
    juce::ValueTree getLayer (int index) const; // invalid when there is none
    juce::ValueTree findLayer (const juce::String& layerID) const;

    /** The new layer lies behind all others and is the active one. Returns its id; empty without an interface. */
    juce::String create (const juce::String& name);

private:
    juce::ValueTree guiState;
};
