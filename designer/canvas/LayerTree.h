#pragma once

#include "model/IDs.h"

/** The layers of the interface and their groups, as the GUI node's LAYERS child holds them. The first layer is the frontmost.

    An index means a layer's place among all layers, whatever group they are in. Every edit can be undone, and none opens an undo
    step; only the active layer, and which groups show what they hold, are no edits. The canvas listens to the tree and shows what
    has changed.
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

    /** Writes each layer's index into it: after an undo or redo, and for whoever has moved layers by itself. */
    void renumber();

    /** Changes a layer or a group, if there is one. */
    static void set (juce::ValueTree layerOrGroup, const juce::Identifier& property, const juce::var& value);

    /** A layer of the user's own, behind all others and the active one. It stays when its last control goes. Returns its id; empty
        without an interface.
    */
    juce::String create (const juce::String& name);

    /** Layers before all others, the last one frontmost, for new controls, with which they go again. Returns their ids; none
        without an interface.
    */
    juce::StringArray createForControls (const juce::StringArray& names);

    /** The layer's controls pass to the nearest one that shows and isn't locked, else to a new one. */
    void remove (int index);

    /** Layers that were made for controls and lose their last one go. */
    void moveControls (std::vector<juce::ValueTree> controls, int index);

    /** Removes the layers that were made for controls and have lost their last one with these. */
    void removeLeftBy (const std::vector<juce::ValueTree>& removedControls);

    /** The layer joins the group of its new neighbour. */
    void reorder (int from, int to);

    /** An empty id means out of all groups. */
    void moveToGroup (int index, const juce::String& groupID);

    /** The layers of these controls, in their order. */
    void moveToGroup (const std::vector<juce::ValueTree>& controls, const juce::String& groupID);

    /** Returns its id; empty without an interface. */
    juce::String createGroup (const juce::String& name);

    /** A group of the layers of these controls, in their order and where the foremost of them was. */
    void createGroupOf (const std::vector<juce::ValueTree>& controls, const juce::String& name);

    /** What is in it takes its place. */
    void removeGroup (const juce::String& groupID);

    void setActive (int index);

    /** For a project that is opened: every layer that a control names is there afterwards. Can't be undone. */
    void addMissing();

private:
    void removeUnused (std::set<juce::String> layerIds);
    void moveLayer (const juce::ValueTree& layer, const juce::String& groupID);
    std::vector<juce::ValueTree> getLayersOf (const std::vector<juce::ValueTree>& controls) const;
    juce::ValueTree findHeir (int index) const;
    static juce::ValueTree addInPlaceOf (juce::ValueTree layer, const juce::String& name);

    juce::ValueTree guiState;
};
