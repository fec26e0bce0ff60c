#include "designer/canvas/ControlRemoval.h"
#include "designer/canvas/GUIView.h"
#include "designer/containers/RPanelContainerDesign.h"
#include "services/RUndoManager.h"

void ControlRemoval::nodeRemoved (const juce::ValueTree& node)
{
    controls.remove (node);
    removed.push_back (node);

    if (! isRemovingMany && ! RUndoManager::get()->isPerformingUndoRedo())
        tidy(); // the layers stay: another interface takes this one's place
}

void ControlRemoval::remove (const std::vector<juce::ValueTree>& controlNodes)
{
    {
        const juce::ScopedValueSetter<bool> setter (isRemovingMany, true);

        for (const auto& node : controlNodes)
            canvas.getGUIState().removeChild (node, RUndoManager::get());
    }

    removeLayers();
    tidy();
}

/** Those that were made for the controls that have gone: part of the same undo step. */
void ControlRemoval::removeLayers()
{
    const auto pause = canvas.pauseRefresh();
    layers.removeLeftBy (removed);
}

void ControlRemoval::tidy()
{
    if (removed.empty())
        return;

    std::set<ControlType> types;

    for (const auto& node : std::exchange (removed, {}))
        if (const auto* kind = findControlKind (node))
            types.insert (kind->type);

    for (const auto type : types)
        controls.renumber (type);

    canvas.reindexComps();
    canvas.resized();
    canvas.repaint(); // the frame of a selected control lies around it
}

void ControlRemoval::loadReturned()
{
    if (returned.empty())
        return;

    for (auto& node : std::exchange (returned, {}))
    {
        const auto* kind = findControlKind (node);

        if (kind == nullptr || node.getParent() != canvas.getGUIState() || controls.find (node) != nullptr)
            continue;

        node.setProperty (kind->indexProperty, (int) controls.getAll (kind->type).size(), nullptr);
        canvas.loadControl (node);

        if (auto* panel = dynamic_cast<RPanelContainerDesign*> (controls.find (node)))
            panel->hideOthersOfGroup(); // one of them may have opened while it was away
    }

    canvas.controlsAdded();
}
