#pragma once

#include "model/IDs.h"

/** The layers of the interface and their groups, as the GUI node's LAYERS child holds them. The first layer is the frontmost.

    An index means a layer's place among all layers, whatever group they are in. Only a new control's layer can be undone. The
    canvas listens to the tree and shows what has changed.
*/
class LayerTree
{
public:
    explicit LayerTree (juce::ValueTree gui) : guiState (std::move (gui)) {}

    /** Makes sure that there is a layer; controls without one go there. */
    void initialize();

    // Each returns an invalid tree when there is none
    juce::ValueTree getLayer (int index) const;
    juce::ValueTree findLayer (const juce::String& layerID) const;
    juce::ValueTree findGroup (const juce::String& groupID) const;

    std::vector<juce::ValueTree> getLayers() const;
    std::vector<juce::ValueTree> getGroups() const; // each before those inside it

    static bool isLayerOrGroup (const juce::ValueTree& node)    { return node.hasType (IDs::LAYER) || node.hasType (IDs::LAYERGROUP); }

    /** Older projects keep the id under another name. */
    static juce::String getId (const juce::ValueTree& layer);

    /** What a control's own layer is called. */
    static juce::String getNameFor (const juce::ValueTree& control);

    /** A layer with an id of its own, not yet in any interface. */
    static juce::ValueTree createLayerState (const juce::String& name);

    /** Writes each layer's index into it; for whoever has moved layers by itself. */
    void renumber();

    /** Changes a layer or a group, if there is one. */
    static void set (juce::ValueTree layerOrGroup, const juce::Identifier& property, const juce::var& value);

    /** The new layer lies behind all others and is the active one. Returns its id; empty without an interface. */
    juce::String create (const juce::String& name);

    /** Layers before all others, the last one frontmost, for new controls: part of the undo step that adds these. Returns their
        ids; none without an interface.
    */
    juce::StringArray createForControls (const juce::StringArray& names);

    /** The layer's controls stay, without a layer. */
    void remove (int index);

    /** The layer joins the group of its new neighbour. */
    void reorder (int from, int to);

    /** An empty id means out of all groups. */
    void moveToGroup (int index, const juce::String& groupID);

    /** Returns its id; empty without an interface. */
    juce::String createGroup (const juce::String& name);

    /** What is in it takes its place. */
    void removeGroup (const juce::String& groupID);

    void setActive (int index);

    /** Undo and redo can bring controls back whose layer has gone meanwhile. Call it for each layer that goes. */
    void remember (const juce::ValueTree& removedNode);

    /** Every layer that a control names is there afterwards: the old one if it is remembered, else a new one in its place. */
    void restoreMissing();

private:
    void joinReturned();

    juce::ValueTree guiState;
    std::map<juce::String, juce::ValueTree> removedLayers;
};
