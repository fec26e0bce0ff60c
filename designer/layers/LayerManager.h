#pragma once

#include "designer/containers/ContainerPanel.h"
#include "designer/layers/LayerPanel.h"
#include "widgets/themes/DarkTabs.h"

/** What the dock's tab "Layers" shows: the layers of the interface and its panels. The canvas changes the layers, each
    gesture as an undo step; the list follows the tree, and shows the layer of the control that the inspector shows.
*/
class LayerManager final : public juce::Component,
                           private juce::ValueTree::Listener,
                           private juce::AsyncUpdater,
                           private LayerPanel::Listener
{
public:
    LayerManager (const juce::ValueTree& project, GUIView& canvasToEdit);
    ~LayerManager() override;

    void resized() override    { tabs.setBounds (getLocalBounds()); }

private:
    void layerRenamed (int layerIndex, const juce::String& newName) override;
    void layerMoved (int from, int to) override;
    void layerMovedToGroup (int layerIndex, const juce::String& groupId) override;
    void layerSelected (int layerIndex) override;
    void layerVisibilityChanged (int layerIndex, bool isVisible) override;
    void layerLockChanged (int layerIndex, bool isLocked) override;
    void layerOpacityChanged (int layerIndex, float opacity) override;
    void layerAddRequested() override;
    void layerDeleteRequested (int layerIndex) override;
    void layerGroupAddRequested() override;
    void layerGroupDeleteRequested (const juce::String& groupId) override;
    void layerGroupRenamed (const juce::String& groupId, const juce::String& newName) override;
    void layerGroupExpandedChanged (const juce::String& groupId, bool isExpanded) override;
    void layerGroupVisibilityChanged (const juce::String& groupId, bool isVisible) override;
    void layerGroupLockChanged (const juce::String& groupId, bool isLocked) override;
    void layerGroupOpacityChanged (const juce::String& groupId, float opacity) override;

    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;
    void valueTreeChildAdded (juce::ValueTree&, juce::ValueTree&) override           { triggerAsyncUpdate(); }
    void valueTreeChildRemoved (juce::ValueTree&, juce::ValueTree&, int) override    { triggerAsyncUpdate(); }
    void handleAsyncUpdate() override;
    int getHighlightedLayer() const;

    template <typename... Parameters, typename... Values>
    void tellCanvas (void (GUIView::*operation) (Parameters...), const Values&... values);

    /** The same as an undo step of this name. */
    template <typename... Parameters, typename... Values>
    void edit (const char* step, void (GUIView::*operation) (Parameters...), const Values&... values);

    SafePointer<GUIView> canvas;
    juce::ValueTree gui;
    LayerPanel layerPanel;
    ContainerPanel containerPanel;
    DarkTabs tabs { 28, 0.5 };
    std::pair<int, juce::String> litLayer; // its place and id, as last shown
};
