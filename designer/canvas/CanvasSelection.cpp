#include "designer/canvas/CanvasSelection.h"
#include "designer/canvas/GUIView.h"

void CanvasSelection::select (int compIndex, bool toggle)
{
    const auto node = canvas.getComponentStateByCompIndex (compIndex);
    const auto found = std::find (selected.begin(), selected.end(), node);
    auto shownCompIndex = compIndex;

    if (toggle && found != selected.end())
    {
        selected.erase (found);
        shownCompIndex = selected.empty() ? 0 : (int) selected.back()[IDs::compIndex];
    }
    else if (found == selected.end())
    {
        if (! toggle)
            selected.clear();

        if (node.isValid())
            selected.push_back (node);
    }

    canvas.getGUIState().setProperty (IDs::selectedComp, shownCompIndex, nullptr);

    if (node.isValid() && canvas.onComponentSelected != nullptr)
        canvas.onComponentSelected (node[IDs::linkID].toString(), compIndex);

    canvas.repaint();
}

void CanvasSelection::selectAll()
{
    selected = canvas.getControlNodes();
    canvas.repaint();
}

bool CanvasSelection::contains (int compIndex) const
{
    const auto node = canvas.getComponentStateByCompIndex (compIndex);
    return node.isValid() && std::find (selected.begin(), selected.end(), node) != selected.end();
}

std::vector<int> CanvasSelection::getValidCompIndices() const
{
    std::vector<int> compIndices;

    for (const auto& node : selected)
        if (node.getParent() == canvas.getGUIState())
            compIndices.push_back (node[IDs::compIndex]);

    if (const int shown = canvas.getGUIState()[IDs::selectedComp]; selected.empty() && canvas.getComponentStateByCompIndex (shown).isValid())
        compIndices.push_back (shown);

    return compIndices;
}
