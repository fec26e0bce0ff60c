#include "designer/tools/arranging/Restacking.h"

#include "designer/canvas/LayerTree.h"
#include "services/RUndoManager.h"

namespace
{
    struct Layer
    {
        juce::ValueTree node;
        bool isSelected = false, mustMove = false;
    };

    /** From the front to the back. */
    using Stack = std::vector<Layer>;

    /** Takes the moves of layers back, and makes them again. What the layers' panel does can't be undone, so positions may have
        changed meanwhile: a layer finds its place by its neighbour. */
    class LayerMoves final : public juce::UndoableAction
    {
    public:
        /** Call before and after the moves. */
        LayerMoves (const juce::ValueTree& guiNode, const std::vector<juce::ValueTree>& layersToMove)
            : gui (guiNode), before (getPlaces (layersToMove)) {}

        void finish (const std::vector<juce::ValueTree>& movedLayers)    { after = getPlaces (movedLayers); }

        bool perform() override    { return std::exchange (isDone, true) || move (before, after); }
        bool undo() override       { isDone = false; return move (after, before); }

    private:
        struct Place
        {
            /** Where in this group it belongs now. */
            int findIndex (const juce::ValueTree& group) const
            {
                if (! next.isValid() || next.getParent() == group)
                    return group.indexOf (next); // -1 is the end

                return previous.getParent() == group ? group.indexOf (previous) + 1 : index;
            }

            juce::ValueTree layer, parent, previous, next; // no parent: it is not in the interface
            int index;
        };

        /** The last of a group first: a layer's next neighbour is then there before it. */
        static std::vector<Place> getPlaces (const std::vector<juce::ValueTree>& layers)
        {
            std::vector<Place> places;

            for (const auto& layer : layers)
                places.push_back ({ layer, layer.getParent(), layer.getSibling (-1), layer.getSibling (1),
                                    layer.getParent().indexOf (layer) });

            std::sort (places.begin(), places.end(), [] (const Place& a, const Place& b) { return a.index > b.index; });
            return places;
        }

        bool move (const std::vector<Place>& from, const std::vector<Place>& to)
        {
            std::vector<juce::ValueTree> deleted;

            for (const auto& place : from)
            {
                if (place.layer.isAChildOf (gui))
                    place.layer.getParent().removeChild (place.layer, nullptr);
                else if (place.parent.isValid())
                    deleted.push_back (place.layer);
            }

            for (const auto& place : to)
            {
                if (! place.parent.isValid() || std::find (deleted.begin(), deleted.end(), place.layer) != deleted.end())
                    continue;

                auto parent = place.parent.isAChildOf (gui) ? place.parent : gui.getChildWithName (IDs::LAYERS);
                parent.addChild (place.layer, place.findIndex (parent), nullptr);
            }

            LayerTree layers (gui);
            layers.renumber();
            layers.setActive (gui[IDs::activeLayerIndex]);
            return true;
        }

        juce::ValueTree gui;
        std::vector<Place> before, after;
        bool isDone = true;
    };

    /** A control that gets a layer of its own looks as before. */
    void copyLook (const juce::ValueTree& from, juce::ValueTree to)
    {
        for (const auto& property : { IDs::layerVisible, IDs::layerLocked, IDs::opacity })
            to.setProperty (property, from.getProperty (property, to[property]), nullptr);
    }

    /** The layers as they lie when each of the controls has one of its own; the new ones are not in the interface yet. */
    Stack giveOwnLayers (const juce::ValueTree& gui, std::vector<juce::ValueTree> controls)
    {
        std::map<juce::String, int> numControls;
        std::map<juce::String, Stack> newInFrontOf;
        std::set<juce::String> existing, selected;
        const auto layers = LayerTree (gui).getLayers();

        for (const auto& layer : layers)
            if (const auto id = layer[IDs::layerID].toString(); id.isNotEmpty())
                existing.insert (id);

        for (const auto& child : gui)
            ++numControls[child[IDs::layerID].toString()];

        // within a layer the last control lies in front
        std::sort (controls.begin(), controls.end(), [] (auto& a, auto& b) { return (int) a[IDs::compIndex] > (int) b[IDs::compIndex]; });

        for (auto& control : controls)
        {
            const auto id = existing.contains (control[IDs::layerID]) ? control[IDs::layerID].toString() : juce::String();

            if (id.isNotEmpty() && numControls[id]-- == 1)
            {
                selected.insert (id);
                continue;
            }

            const auto own = LayerTree::createLayerState (control.getType().toString() + " " + control[IDs::compIndex].toString());
            newInFrontOf[id].push_back ({ own, true, true });
            control.setProperty (IDs::layerID, own[IDs::layerID], RUndoManager::get());
        }

        Stack stack;

        for (const auto& layer : layers)
        {
            const auto id = layer[IDs::layerID].toString();

            if (id.isNotEmpty())
            {
                const auto ownLayers = std::exchange (newInFrontOf[id], {}); // taken out, for a damaged file may name a layer twice

                for (const auto& own : ownLayers)
                    copyLook (layer, own.node);

                stack.insert (stack.end(), ownLayers.begin(), ownLayers.end());
            }

            stack.push_back ({ layer, selected.contains (id) });
        }

        const auto& behindAll = newInFrontOf[{}]; // controls without a layer lie lowest
        stack.insert (stack.end(), behindAll.begin(), behindAll.end());
        return stack;
    }

    void bringForward (Stack& stack, Distance distance)
    {
        const auto isSelected = [] (const Layer& layer) { return layer.isSelected; };
        const auto firstOther = std::find_if_not (stack.begin(), stack.end(), isSelected);

        for (auto layer = firstOther; layer != stack.end(); ++layer)
        {
            layer->mustMove = layer->isSelected;

            if (layer->isSelected && distance == Distance::oneLayer)
                std::iter_swap (layer, layer - 1);
        }

        if (distance == Distance::allTheWay)
            std::stable_partition (firstOther, stack.end(), isSelected);
    }

    /** Each layer that must move goes in front of the next one, or else behind the last. */
    void putInPlace (const juce::ValueTree& gui, const Stack& stack)
    {
        for (const auto& layer : stack)
            if (layer.mustMove && layer.node.getParent().isValid())
                layer.node.getParent().removeChild (layer.node, nullptr);

        const auto staying = LayerTree (gui).getLayers();

        for (auto i = stack.size(); i-- > 0;)
        {
            if (! stack[i].mustMove)
                continue;

            const auto isLast = i + 1 == stack.size();
            const auto neighbour = ! isLast ? stack[i + 1].node : staying.empty() ? juce::ValueTree() : staying.back();
            auto parent = neighbour.isValid() ? neighbour.getParent() : gui.getChildWithName (IDs::LAYERS);

            parent.addChild (stack[i].node, parent.indexOf (neighbour) + (isLast ? 1 : 0), nullptr);
        }

        LayerTree (gui).renumber();
    }
}

void restack (const juce::ValueTree& gui, const std::vector<juce::ValueTree>& controls, Towards side, Distance distance)
{
    if (! gui.getChildWithName (IDs::LAYERS).isValid())
        LayerTree (gui).initialize();

    auto stack = giveOwnLayers (gui, controls);

    if (side == Towards::back)
        std::reverse (stack.begin(), stack.end());

    bringForward (stack, distance);

    if (side == Towards::back)
        std::reverse (stack.begin(), stack.end());

    std::vector<juce::ValueTree> moving;

    for (const auto& layer : stack)
        if (layer.mustMove)
            moving.push_back (layer.node);

    if (moving.empty())
        return;

    auto moves = std::make_unique<LayerMoves> (gui, moving);
    putInPlace (gui, stack);
    moves->finish (moving);
    RUndoManager::get()->perform (moves.release());
}
