#include "designer/canvas/LayerTree.h"
#include "model/IDs.h"

namespace
{
    void collectLayers (const juce::ValueTree& parent, std::vector<juce::ValueTree>& layers)
    {
        for (const auto& child : parent)
        {
            if (child.hasType (IDs::LAYER))
                layers.push_back (child);
            else if (child.hasType (IDs::LAYERGROUP))
                collectLayers (child, layers);
        }
    }
}

std::vector<juce::ValueTree> LayerTree::getLayers() const
{
    std::vector<juce::ValueTree> layers;
    collectLayers (guiState.getChildWithName (IDs::LAYERS), layers);
    return layers;
}

juce::ValueTree LayerTree::getLayer (int index) const
{
    const auto layers = getLayers();
    return juce::isPositiveAndBelow (index, (int) layers.size()) ? layers[(size_t) index] : juce::ValueTree();
}

juce::ValueTree LayerTree::findLayer (const juce::String& layerID) const
{
    if (layerID.isNotEmpty())
        for (const auto& layer : getLayers())
            if (layer[IDs::layerID] == layerID)
                return layer;

    return {};
}

void LayerTree::initialize()
{
    if (! guiState.isValid())
        return;

    guiState.getOrCreateChildWithName (IDs::LAYERS, nullptr);

    if (! guiState.hasProperty (IDs::activeLayerIndex))
        guiState.setProperty (IDs::activeLayerIndex, 0, nullptr);

    if (getLayers().empty())
        create ("Layer 1");

    const auto firstID = getLayers().front()[IDs::layerID].toString();

    if (firstID.isNotEmpty())
        for (auto child : guiState)
            if (child.hasProperty (IDs::compIndex) && child[IDs::layerID].toString().isEmpty())
                child.setProperty (IDs::layerID, firstID, nullptr);
}

juce::String LayerTree::create (const juce::String& name)
{
    if (! guiState.isValid())
        return {};

    if (! guiState.getChildWithName (IDs::LAYERS).isValid())
        initialize();

    const auto id = "layer_" + juce::Uuid().toString();
    const auto count = (int) getLayers().size();

    guiState.getChildWithName (IDs::LAYERS).appendChild ({ IDs::LAYER, { { IDs::layerName, name },
                                                                         { IDs::layerIndex, count },
                                                                         { IDs::layerVisible, true },
                                                                         { IDs::layerLocked, false },
                                                                         { IDs::opacity, 1.0 },
                                                                         { IDs::layerID, id } } }, nullptr);
    guiState.setProperty (IDs::activeLayerIndex, count, nullptr);
    return id;
}
