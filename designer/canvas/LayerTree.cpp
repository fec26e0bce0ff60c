#include "designer/canvas/LayerTree.h"
#include "model/interface/ControlKinds.h"
#include "services/RUndoManager.h"

namespace
{
    /** Adds all nodes of the type in the order in which the layers lie, each before what it holds. */
    void collect (const juce::ValueTree& parent, const juce::Identifier& type, std::vector<juce::ValueTree>& found)
    {
        for (const auto& child : parent)
        {
            if (child.hasType (type))
                found.push_back (child);

            if (child.hasType (IDs::LAYERGROUP))
                collect (child, type, found);
        }
    }

    juce::ValueTree find (const std::vector<juce::ValueTree>& nodes, const juce::Identifier& property, const juce::String& id)
    {
        if (id.isNotEmpty())
            for (const auto& node : nodes)
                if (node[property] == id)
                    return node;

        return {};
    }

    juce::String createId (const juce::String& prefix)    { return prefix + juce::Uuid().toString(); }

    /** Layers come with their controls. They are moved and deleted without undo, so they are found by their ids, never by place. */
    class NewLayers final : public juce::UndoableAction
    {
    public:
        NewLayers (juce::ValueTree guiNode, const std::vector<juce::ValueTree>& newLayers) : gui (std::move (guiNode))
        {
            for (const auto& layer : newLayers)
                places.push_back ({ layer, gui.getChildWithName (IDs::LAYERS), 0 });
        }

        bool perform() override
        {
            LayerTree layers { gui };
            const auto present = findPresent();

            for (auto& [layer, group, index] : places)
                if (present.count (layer[IDs::layerID]) == 0)
                    (group.isAChildOf (gui) ? group : gui.getOrCreateChildWithName (IDs::LAYERS, nullptr)).addChild (layer, index, nullptr);

            layers.renumber();
            gui.setProperty (IDs::activeLayerIndex, layers.findLayer (places.back().layer[IDs::layerID])[IDs::layerIndex], nullptr);
            return true;
        }

        bool undo() override
        {
            LayerTree layers { gui };
            const auto present = findPresent();
            std::set<juce::String> used;

            for (const auto& child : gui)
                used.insert (child[IDs::layerID].toString());

            for (auto place = places.rbegin(); place != places.rend(); ++place)
            {
                const auto id = place->layer[IDs::layerID].toString();

                if (const auto found = present.find (id); found != present.end() && used.count (id) == 0)
                {
                    auto parent = found->second.getParent();
                    *place = { found->second, parent, parent.indexOf (found->second) };
                    parent.removeChild (place->index, nullptr);
                }
            }

            layers.renumber();
            layers.setActive (gui[IDs::activeLayerIndex]);
            return true;
        }

        int getSizeInUnits() override    { return 10 * (int) places.size(); }

    private:
        struct Place
        {
            juce::ValueTree layer, group;
            int index;
        };

        std::map<juce::String, juce::ValueTree> findPresent() const
        {
            std::map<juce::String, juce::ValueTree> present;

            for (const auto& layer : LayerTree (gui).getLayers())
                present.emplace (layer[IDs::layerID], layer);

            return present;
        }

        juce::ValueTree gui;
        std::vector<Place> places;
    };
}

std::vector<juce::ValueTree> LayerTree::getLayers() const
{
    std::vector<juce::ValueTree> layers;
    collect (guiState.getChildWithName (IDs::LAYERS), IDs::LAYER, layers);
    return layers;
}

std::vector<juce::ValueTree> LayerTree::getGroups() const
{
    std::vector<juce::ValueTree> groups;
    collect (guiState.getChildWithName (IDs::LAYERS), IDs::LAYERGROUP, groups);
    return groups;
}

juce::ValueTree LayerTree::getLayer (int index) const
{
    const auto layers = getLayers();
    return juce::isPositiveAndBelow (index, (int) layers.size()) ? layers[(size_t) index] : juce::ValueTree();
}

juce::ValueTree LayerTree::findLayer (const juce::String& layerID) const    { return find (getLayers(), IDs::layerID, layerID); }
juce::ValueTree LayerTree::findGroup (const juce::String& groupID) const    { return find (getGroups(), IDs::layerGroupID, groupID); }

juce::String LayerTree::getId (const juce::ValueTree& layer)
{
    return layer.getProperty (IDs::layerID, layer[IDs::layerUuid]);
}

juce::String LayerTree::getNameFor (const juce::ValueTree& control)
{
    const auto& kind = *findControlKind (control);

    switch (kind.type)
    {
        case ControlType::label:             return control.getProperty (IDs::text, kind.displayName);
        case ControlType::panelContainer:    return control.getProperty (IDs::title, kind.displayName);
        case ControlType::browser:           return control[IDs::browserMode] == "preset" ? "Preset Browser" : kind.displayName;
        default:                             return kind.displayName;
    }
}

juce::ValueTree LayerTree::createLayerState (const juce::String& name)
{
    return { IDs::LAYER, { { IDs::layerName, name },
                           { IDs::layerIndex, 0 },
                           { IDs::layerVisible, true },
                           { IDs::layerLocked, false },
                           { IDs::opacity, 1.0 },
                           { IDs::layerID, createId ("layer_") } } };
}

void LayerTree::set (juce::ValueTree layerOrGroup, const juce::Identifier& property, const juce::var& value)
{
    if (layerOrGroup.isValid())
        layerOrGroup.setProperty (property, value, nullptr);
}

//==============================================================================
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

    const auto index = (int) getLayers().size();
    const auto layer = createLayerState (name);

    guiState.getChildWithName (IDs::LAYERS).appendChild (layer, nullptr);
    renumber();
    guiState.setProperty (IDs::activeLayerIndex, index, nullptr);
    return layer[IDs::layerID];
}

juce::StringArray LayerTree::createForControls (const juce::StringArray& names)
{
    const auto isControl = [] (const auto& child)    { return findControlKind (child) != nullptr; };

    if (! guiState.isValid() || names.isEmpty())
        return {};

    if (! guiState.getChildWithName (IDs::LAYERS).isValid() && std::any_of (guiState.begin(), guiState.end(), isControl))
        initialize(); // an old project's controls need one as well

    std::vector<juce::ValueTree> layers;
    juce::StringArray ids;

    for (const auto& name : names)
        ids.add (layers.emplace_back (createLayerState (name))[IDs::layerID]);

    RUndoManager::get()->perform (new NewLayers (guiState, layers));
    return ids;
}

void LayerTree::remove (int index)
{
    const auto layer = getLayer (index);

    if (! layer.isValid())
        return;

    const auto id = layer[IDs::layerID].toString();
    layer.getParent().removeChild (layer, nullptr);

    if (id.isNotEmpty())
        for (auto child : guiState)
            if (child[IDs::layerID] == id)
                child.removeProperty (IDs::layerID, nullptr);

    setActive (guiState[IDs::activeLayerIndex]);
}

void LayerTree::setActive (int index)
{
    if (guiState.isValid())
        guiState.setProperty (IDs::activeLayerIndex, juce::jlimit (0, juce::jmax ((int) getLayers().size(), 1) - 1, index), nullptr);
}

void LayerTree::remember (const juce::ValueTree& removedNode)
{
    if (removedNode.hasType (IDs::LAYER))
        removedLayers[getId (removedNode)] = removedNode;

    for (const auto& child : removedNode)
        remember (child);
}

void LayerTree::restoreMissing()
{
    joinReturned();

    std::set<juce::String> known { juce::String() };
    std::vector<juce::ValueTree> found;

    for (const auto& layer : getLayers())
        known.insert (getId (layer));

    for (const auto& control : guiState)
    {
        const auto id = control[IDs::layerID].toString();

        if (findControlKind (control) == nullptr || ! known.insert (id).second)
            continue;

        const auto removed = removedLayers.find (id);
        found.push_back (removed != removedLayers.end() ? removed->second.createCopy()
                                                        : createLayerState (getNameFor (control)).setProperty (IDs::layerID, id, nullptr));
    }

    if (found.empty())
        return;

    auto layers = guiState.getOrCreateChildWithName (IDs::LAYERS, nullptr);

    for (const auto& layer : found) // later controls lie in front
        layers.addChild (layer, 0, nullptr);

    renumber();
}

/** Undoing "Clear GUI" brings the old layers back beside those made since. */
void LayerTree::joinReturned()
{
    auto first = guiState.getChildWithName (IDs::LAYERS);

    for (auto other : guiState)
    {
        if (! other.hasType (IDs::LAYERS) || other == first)
            continue;

        while (other.getNumChildren() > 0) // the node itself stays: undo steps count positions
        {
            const auto layer = other.getChild (0);
            other.removeChild (0, nullptr);
            first.appendChild (layer, nullptr);
            renumber();
        }
    }
}

void LayerTree::renumber()
{
    int index = 0;

    for (auto& layer : getLayers())
        layer.setProperty (IDs::layerIndex, index++, nullptr);
}

void LayerTree::reorder (int from, int to)
{
    auto layers = getLayers();

    if (to < 0 || ! juce::isPositiveAndBelow (from, (int) layers.size()))
        return;

    const auto layer = layers[(size_t) from];
    layers.erase (layers.begin() + from);
    layer.getParent().removeChild (layer, nullptr); // positions below count without it

    if (layers.empty())
    {
        guiState.getChildWithName (IDs::LAYERS).appendChild (layer, nullptr);
    }
    else
    {
        const auto isLast = to >= (int) layers.size();
        const auto& neighbour = isLast ? layers.back() : layers[(size_t) to];
        auto parent = neighbour.getParent();
        parent.addChild (layer, parent.indexOf (neighbour) + (isLast ? 1 : 0), nullptr);
    }

    renumber();
}

void LayerTree::moveToGroup (int index, const juce::String& groupID)
{
    auto layer = getLayer (index);
    auto target = groupID.isEmpty() ? guiState.getChildWithName (IDs::LAYERS) : findGroup (groupID);

    if (! layer.isValid() || ! target.isValid() || layer.getParent() == target)
        return;

    layer.getParent().removeChild (layer, nullptr);
    target.appendChild (layer, nullptr);
    renumber();
}

//==============================================================================
juce::String LayerTree::createGroup (const juce::String& name)
{
    if (! guiState.isValid())
        return {};

    if (! guiState.getChildWithName (IDs::LAYERS).isValid())
        initialize();

    const auto id = createId ("layerGroup_");

    guiState.getChildWithName (IDs::LAYERS).appendChild ({ IDs::LAYERGROUP, { { IDs::layerName, name },
                                                                              { IDs::layerVisible, true },
                                                                              { IDs::layerLocked, false },
                                                                              { IDs::opacity, 1.0 },
                                                                              { IDs::layerGroupExpanded, true },
                                                                              { IDs::layerGroupID, id } } }, nullptr);
    renumber();
    return id;
}

void LayerTree::removeGroup (const juce::String& groupID)
{
    auto group = findGroup (groupID);
    auto parent = group.getParent();

    if (! parent.isValid())
        return;

    auto position = parent.indexOf (group);

    while (group.getNumChildren() > 0)
    {
        const auto child = group.getChild (0);
        group.removeChild (child, nullptr);
        parent.addChild (child, position++, nullptr);
    }

    parent.removeChild (group, nullptr);
    renumber();
}
