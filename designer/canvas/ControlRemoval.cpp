#include "designer/canvas/ControlRemoval.h"
#include "designer/canvas/GUIView.h"
#include "designer/containers/RPanelContainerDesign.h"

void ControlRemoval::nodeRemoved (const juce::ValueTree& node)
{
    if (const auto* kind = findControlKind (node))
    {
        controls.remove (node);
        controls.renumber (kind->type);
        images.dropUnused (node);
    }

    canvas.reindexComps();
    canvas.resized();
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
