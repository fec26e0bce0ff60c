#include "designer/canvas/CanvasMovement.h"
#include "designer/canvas/GUIView.h"
#include "services/RUndoManager.h"

namespace
{
    constexpr int outlineWidth = 2; // of a selected control

    bool isLocked (const juce::ValueTree& node, const juce::StringArray& lockedLayers)
    {
        return ! lockedLayers.isEmpty() && lockedLayers.contains (node[IDs::layerID].toString());
    }

    /** The ids by which a container's members name it: of a panel its own, of a tabbed container those of its tabs. */
    juce::StringArray getMemberIds (const juce::ValueTree& container, const ControlKind& kind)
    {
        juce::StringArray ids;

        if (kind.type == ControlType::panelContainer)
            ids.add (container[IDs::panelId]);

        if (kind.type == ControlType::tabbedContainer)
            for (const auto& tab : container.getChildWithName (IDs::TABS))
                ids.add (tab[IDs::tabId]);

        ids.removeEmptyStrings();
        return ids;
    }
}

/** Layers that the user has locked; none while the interface is being tried out. Locks of layer groups don't count here. */
juce::StringArray CanvasMovement::getLockedLayers() const
{
    juce::StringArray ids;

    if (! canvas.isPreviewModeOn() && ! canvas.isTestModeOn())
        for (const auto& layer : canvas.getGUIState().getChildWithName (IDs::LAYERS))
            if (layer[IDs::layerLocked] && layer.hasType (IDs::LAYER) && layer[IDs::layerID].toString().isNotEmpty())
                ids.add (layer[IDs::layerID]);

    return ids;
}

void CanvasMovement::addMembers (std::vector<juce::ValueTree>& moving, const juce::StringArray& lockedLayers) const
{
    for (size_t i = 0; i < moving.size(); ++i) // a member can be a container too
    {
        const auto& kind = *findControlKind (moving[i]);
        const auto ids = getMemberIds (moving[i], kind);

        if (ids.isEmpty())
            continue;

        const auto& membership = kind.type == ControlType::panelContainer ? IDs::parentPanelId : IDs::parentTabId;

        for (const auto& node : canvas.getControlNodes())
            if (ids.contains (node[membership].toString()) && ! isLocked (node, lockedLayers)
                 && std::find (moving.begin(), moving.end(), node) == moving.end())
                moving.push_back (node);
    }
}

void CanvasMovement::write (const std::vector<juce::ValueTree>& nodes, juce::Point<int> delta)
{
    const juce::ScopedValueSetter<bool> setter (isMovingOthers, true);
    auto* undoManager = RUndoManager::get();

    for (auto node : nodes)
    {
        moveInOneStep (node, [&]
        {
            node.setProperty (IDs::x, (int) node[IDs::x] + delta.x, undoManager);
            node.setProperty (IDs::y, (int) node[IDs::y] + delta.y, undoManager);
        });
    }
}

void CanvasMovement::moveInOneStep (const juce::ValueTree& node, const std::function<void()>& edit)
{
    {
        const juce::ScopedValueSetter<bool> setter (isBetweenCoordinates, true);
        edit();
    }

    positionChanged (node);
}

void CanvasMovement::moveBy (const std::vector<juce::ValueTree>& nodes, juce::Point<int> delta)
{
    const auto lockedLayers = getLockedLayers();
    std::vector<juce::ValueTree> moving;

    for (const auto& node : nodes)
        if (findControlKind (node) != nullptr && ! isLocked (node, lockedLayers))
            moving.push_back (node);

    addMembers (moving, lockedLayers);
    write (moving, delta);
}

void CanvasMovement::resizeAlone (const std::function<void()>& edit)
{
    const juce::ScopedValueSetter<bool> setter (isMovingOthers, true);
    edit();
}

void CanvasMovement::place (DesignControl& control) const
{
    canvas.repaint (control.getBounds().expanded (outlineWidth));
    CanvasControls::place (control);
    canvas.repaint (control.getBounds().expanded (outlineWidth));
}

void CanvasMovement::positionChanged (juce::ValueTree node)
{
    auto* control = isBetweenCoordinates ? nullptr : canvas.findControl (node);

    if (control == nullptr)
        return;

    const auto before = control->getPosition();
    const auto delta = juce::Point<int> (node[IDs::x], node[IDs::y]) - before;
    const auto isOriginal = ! isMovingOthers && ! RUndoManager::get()->isPerformingUndoRedo() && ! delta.isOrigin();

    if (! isOriginal)
    {
        place (*control);
        return;
    }

    const auto lockedLayers = getLockedLayers();

    if (isLocked (node, lockedLayers))
    {
        node.setProperty (IDs::x, before.x, nullptr);
        node.setProperty (IDs::y, before.y, nullptr);
        return;
    }

    place (*control);

    std::vector<juce::ValueTree> moving { node };

    if (const auto selected = canvas.getValidSelectedCompIndices();
        selected.size() > 1 && std::find (selected.begin(), selected.end(), (int) node[IDs::compIndex]) != selected.end())
    {
        for (const auto compIndex : selected)
            if (const auto other = canvas.getComponentStateByCompIndex (compIndex); other != node && ! isLocked (other, lockedLayers))
                moving.push_back (other);
    }

    addMembers (moving, lockedLayers);
    moving.erase (moving.begin());
    write (moving, delta);
}
