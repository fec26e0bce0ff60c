#include "designer/canvas/CanvasMovement.h"
#include "controls/PanelBox.h"
#include "designer/canvas/GUIView.h"
#include "model/interface/ControlBounds.h"
#include "services/RUndoManager.h"

namespace
{
    constexpr int outlineWidth = 2; // of a selected control

    bool isLocked (const juce::ValueTree& node, const juce::StringArray& lockedLayers)
    {
        return ! lockedLayers.isEmpty() && lockedLayers.contains (node[IDs::layerID].toString());
    }

    /** Where the mouse can grab a control: a folded panel only has its title bar. */
    juce::Rectangle<int> getGrabArea (const juce::ValueTree& node)
    {
        const auto bounds = getControlBounds (node);
        const auto isFolded = findControlKind (node)->type == ControlType::panelContainer && ! node.getProperty (IDs::expanded, true);
        return isFolded ? bounds.withHeight (juce::jmin (bounds.getHeight(), PanelBox::headerHeight)) : bounds;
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

    /** Moves controls. Those that follow each other in one undo step become one, from the first start to the last end:
        a drag of any length is undone at once.
    */
    class Move final : public juce::UndoableAction
    {
    public:
        Move (const std::vector<juce::ValueTree>& nodes, juce::Point<int> delta)
        {
            for (const auto& node : nodes)
                paths.push_back ({ node, node[IDs::x], node[IDs::y], juce::Point<int> (node[IDs::x], node[IDs::y]) + delta });
        }

        bool perform() override
        {
            for (auto& path : paths)
                path.node.setProperty (IDs::x, path.end.x, nullptr).setProperty (IDs::y, path.end.y, nullptr);

            return true;
        }

        bool undo() override
        {
            for (auto& path : paths)
                path.node.setProperty (IDs::x, path.startX, nullptr).setProperty (IDs::y, path.startY, nullptr);

            return true;
        }

        int getSizeInUnits() override    { return (int) (sizeof (Path) * paths.size()); }

        juce::UndoableAction* createCoalescedAction (juce::UndoableAction* next) override
        {
            const auto* later = dynamic_cast<const Move*> (next);
            const auto isSameNode = [] (const Path& a, const Path& b)    { return a.node == b.node; };

            if (later == nullptr || ! std::equal (paths.begin(), paths.end(), later->paths.begin(), later->paths.end(), isSameNode))
                return nullptr;

            auto whole = std::make_unique<Move> (*this);

            for (size_t i = 0; i < paths.size(); ++i)
                whole->paths[i].end = later->paths[i].end;

            return whole.release();
        }

    private:
        struct Path
        {
            juce::ValueTree node;
            juce::var startX, startY;
            juce::Point<int> end;
        };

        std::vector<Path> paths;
    };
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
    if (nodes.empty() || delta.isOrigin())
        return;

    {
        const juce::ScopedValueSetter<bool> setter (isWriting, true);
        RUndoManager::get()->perform (new Move (nodes, delta));
    }

    for (const auto& node : nodes)
        if (auto* control = canvas.findControl (node))
            place (*control);
}

/** Those that can move, with what stands on the containers among them. */
std::vector<juce::ValueTree> CanvasMovement::getMoving (const std::vector<juce::ValueTree>& nodes) const
{
    const auto lockedLayers = getLockedLayers();
    std::vector<juce::ValueTree> moving;

    for (const auto& node : nodes)
        if (findControlKind (node) != nullptr && ! isLocked (node, lockedLayers))
            moving.push_back (node);

    addMembers (moving, lockedLayers);
    return moving;
}

/** Controls that are out of reach already don't hold back the others. */
juce::Point<int> CanvasMovement::keepWithinReach (const std::vector<juce::ValueTree>& moving, juce::Point<int> delta) const
{
    const auto area = getInterfaceArea (canvas.getGUIState());

    const auto limit = [] (int distance, int start, int length, int areaLength)
    {
        const auto grip = juce::jmin (10, length);
        const juce::Range within (grip - length, juce::jmax (grip - length, areaLength - grip));
        return start == within.clipValue (start) ? within.clipValue (start + distance) - start : distance;
    };

    for (const auto& node : moving)
    {
        const auto bounds = getGrabArea (node);
        delta = { limit (delta.x, bounds.getX(), bounds.getWidth(), area.getWidth()),
                  limit (delta.y, bounds.getY(), bounds.getHeight(), area.getHeight()) };
    }

    return delta;
}

void CanvasMovement::moveBy (const std::vector<juce::ValueTree>& nodes, juce::Point<int> delta)    { write (getMoving (nodes), delta); }

juce::Point<int> CanvasMovement::dragBy (const std::vector<juce::ValueTree>& nodes, juce::Point<int> delta)
{
    const auto moving = getMoving (nodes);
    delta = keepWithinReach (moving, delta);
    write (moving, delta);
    return delta;
}

void CanvasMovement::moveTo (const juce::ValueTree& node, juce::Point<int> position)
{
    const auto lockedLayers = getLockedLayers();

    if (isLocked (node, lockedLayers))
        return;

    const auto moving = getMovingWith (node, lockedLayers);
    write (moving, keepWithinReach (moving, position - juce::Point<int> (node[IDs::x], node[IDs::y])));
}

void CanvasMovement::resizeAlone (const std::function<void()>& edit)
{
    const juce::ScopedValueSetter<bool> setter (isResizing, true);
    edit();
}

void CanvasMovement::place (DesignControl& control) const
{
    canvas.repaint (control.getBounds().expanded (outlineWidth));
    CanvasControls::place (control);
    canvas.repaint (control.getBounds().expanded (outlineWidth));
}

/** A control with all that moves when the user moves it, itself first. */
std::vector<juce::ValueTree> CanvasMovement::getMovingWith (const juce::ValueTree& node, const juce::StringArray& lockedLayers) const
{
    std::vector<juce::ValueTree> moving { node };

    if (const auto selected = canvas.getEditableSelection(); std::find (selected.begin(), selected.end(), node) != selected.end())
        for (const auto& other : selected)
            if (other != node && ! isLocked (other, lockedLayers))
                moving.push_back (other);

    addMembers (moving, lockedLayers);
    return moving;
}

void CanvasMovement::positionChanged (juce::ValueTree node)
{
    auto* control = isWriting ? nullptr : canvas.findControl (node);

    if (control == nullptr)
        return;

    const auto before = control->getPosition();
    const auto delta = juce::Point<int> (node[IDs::x], node[IDs::y]) - before;
    const auto isOriginal = ! isResizing && ! RUndoManager::get()->isPerformingUndoRedo() && ! delta.isOrigin();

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

    auto others = getMovingWith (node, lockedLayers);
    others.erase (others.begin());
    write (others, delta);
}
