#include "designer/layers/LayerManager.h"
#include "designer/canvas/GUIView.h"

/** The rows from top to bottom; nothing shows inside a collapsed group, but its layers count. */
static void addItems (const juce::ValueTree& parent, int depth, bool isShown, int& numLayers, std::vector<LayerPanel::Item>& items)
{
    for (const auto& node : parent)
    {
        const auto isGroup = node.hasType (IDs::LAYERGROUP);

        if (! LayerTree::isLayerOrGroup (node))
            continue;

        const LayerPanel::Item item { isGroup ? LayerPanel::group : LayerPanel::layer, node[IDs::layerName],
                                      node.getProperty (IDs::layerVisible, true), node[IDs::layerLocked],
                                      node.getProperty (IDs::opacity, 1.0f), depth,
                                      ! isGroup || node.getProperty (IDs::layerGroupExpanded, true),
                                      isGroup ? -1 : numLayers++, node[IDs::layerGroupID] };

        if (isShown)
            items.push_back (item);

        if (isGroup)
            addItems (node, depth + 1, isShown && item.expanded, numLayers, items);
    }
}

LayerManager::LayerManager (const juce::ValueTree& project, GUIView& canvasToEdit)
    : canvas (&canvasToEdit), gui (project.getChildWithName (IDs::GUI)), containerPanel (gui, canvasToEdit)
{
    tabs.addPage ("Layers", layerPanel);
    tabs.addPage ("Containers", containerPanel);
    addAndMakeVisible (tabs);

    layerPanel.addListener (this);
    gui.addListener (this);
    handleAsyncUpdate();
}

LayerManager::~LayerManager()    { gui.removeListener (this); }

//==============================================================================
void LayerManager::handleAsyncUpdate()
{
    std::vector<LayerPanel::Item> items;
    int numLayers = 0;
    addItems (gui.getChildWithName (IDs::LAYERS), 0, true, numLayers, items); // "Clear GUI" replaces that node

    layerPanel.setItems (std::move (items));
    layerPanel.setSelectedLayer (getHighlightedLayer());
}

int LayerManager::getHighlightedLayer() const
{
    if (canvas == nullptr)
        return -1;

    const auto layerOfSelected = canvas->getComponentLayerIndex (gui[IDs::selectedComp]);
    return layerOfSelected >= 0 && ! showsActiveLayer ? layerOfSelected : canvas->getActiveLayerIndex();
}

void LayerManager::valueTreePropertyChanged (juce::ValueTree& node, const juce::Identifier& property)
{
    if (property == IDs::selectedComp)
        showsActiveLayer = false;

    if (LayerTree::isLayerOrGroup (node) || property == IDs::selectedComp || property == IDs::activeLayerIndex || property == IDs::layerID)
        triggerAsyncUpdate();
}

//==============================================================================
template <typename... Parameters, typename... Values>
void LayerManager::tellCanvas (void (GUIView::*operation) (Parameters...), const Values&... values)
{
    if (canvas != nullptr)
        (canvas->*operation) (values...);

    handleUpdateNowIfNeeded(); // the next click may come at once
}

void LayerManager::layerSelected (int layerIndex)
{
    if (canvas == nullptr)
        return;

    canvas->setActiveLayer (layerIndex);
    const auto layerID = canvas->getLayerUuid (layerIndex);
    const auto onLayer = gui.getChildWithProperty (IDs::layerID, layerID);

    if (layerID.isNotEmpty() && (int) onLayer[IDs::compIndex] > 0)
        canvas->selectComponent (onLayer[IDs::compIndex], false);

    showsActiveLayer = true; // also a layer without any control
    triggerAsyncUpdate();
}

/** Labels on the layer say its name. */
void LayerManager::layerRenamed (int layerIndex, const juce::String& newName)
{
    if (canvas == nullptr)
        return;

    canvas->renameLayer (layerIndex, newName);

    if (const auto layerID = canvas->getLayerUuid (layerIndex); layerID.isNotEmpty())
        for (auto node : gui)
            if (node.hasType (IDs::LABEL) && node[IDs::layerID] == layerID)
                node.setProperty (IDs::text, newName, nullptr);
}

void LayerManager::layerAddRequested()
{
    tellCanvas (&GUIView::createNewLayer, "New Layer");
    showsActiveLayer = true;
}

void LayerManager::layerMoved (int from, int to)
{
    if (canvas != nullptr && from != to && to < canvas->getLayerCount())
        canvas->reorderLayer (from, to);
}

void LayerManager::layerGroupRenamed (const juce::String& id, const juce::String& newName)
{
    LayerTree::set (LayerTree (gui).findGroup (id), IDs::layerName, newName);
}

void LayerManager::layerMovedToGroup (int layerIndex, const juce::String& groupId)
{
    tellCanvas (&GUIView::moveLayerToGroup, layerIndex, groupId);
}

void LayerManager::layerVisibilityChanged (int layerIndex, bool isVisible)
{
    tellCanvas (&GUIView::setLayerVisibility, layerIndex, isVisible);
}

void LayerManager::layerLockChanged (int layerIndex, bool isLocked)
{
    tellCanvas (&GUIView::setLayerLocked, layerIndex, isLocked);
}

void LayerManager::layerOpacityChanged (int layerIndex, float opacity)
{
    tellCanvas (&GUIView::setLayerOpacity, layerIndex, opacity);
}

void LayerManager::layerDeleteRequested (int layerIndex)
{
    tellCanvas (&GUIView::deleteLayer, layerIndex);
}

void LayerManager::layerGroupAddRequested()
{
    tellCanvas (&GUIView::createNewLayerGroup, "New Group");
}

void LayerManager::layerGroupDeleteRequested (const juce::String& id)                     { tellCanvas (&GUIView::deleteLayerGroup, id); }

void LayerManager::layerGroupExpandedChanged (const juce::String& id, bool isExpanded)
{
    tellCanvas (&GUIView::setLayerGroupExpanded, id, isExpanded);
}

void LayerManager::layerGroupVisibilityChanged (const juce::String& id, bool isVisible)
{
    tellCanvas (&GUIView::setLayerGroupVisibility, id, isVisible);
}

void LayerManager::layerGroupLockChanged (const juce::String& id, bool isLocked)
{
    tellCanvas (&GUIView::setLayerGroupLocked, id, isLocked);
}

void LayerManager::layerGroupOpacityChanged (const juce::String& id, float opacity)
{
    tellCanvas (&GUIView::setLayerGroupOpacity, id, opacity);
}
