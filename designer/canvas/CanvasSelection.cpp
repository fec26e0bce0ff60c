#include "designer/canvas/CanvasSelection.h"
#include "designer/canvas/GUIView.h"
#include "services/RUndoManager.h"

namespace
{
    /** Shows what changes in the selection while it lives. Pictures draw an outline of their own, into their buffer. */
    struct ScopedRepaint
    {
        ScopedRepaint (GUIView& canvasToRepaint, const CanvasSelection& selectionToShow)
            : canvas (canvasToRepaint), selection (selectionToShow)
        {
            repaint();
        }

        ~ScopedRepaint()    { repaint(); }

        void repaint() const
        {
            for (const auto& node : selection.getNodes())
                if (auto* picture = node.hasType (IDs::STATICIMAGE) ? canvas.findControl (node) : nullptr)
                    picture->repaint();

            canvas.repaint();
        }

        GUIView& canvas;
        const CanvasSelection& selection;
    };
}

void CanvasSelection::select (int compIndex, bool toggle)
{
    const ScopedRepaint repaint (canvas, *this);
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
}

void CanvasSelection::selectAll()
{
    const ScopedRepaint repaint (canvas, *this);
    selected = canvas.getControlNodes();
}

void CanvasSelection::selectWithin (juce::Rectangle<int> area)
{
    const ScopedRepaint repaint (canvas, *this);
    clear();

    for (const auto& node : canvas.getControlNodes())
        if (const auto bounds = DesignFrame::getStoredBounds (node); area.contains (bounds) || area.intersects (bounds))
            selected.push_back (node);

    if (! selected.empty())
        canvas.getGUIState().setProperty (IDs::selectedComp, selected.back()[IDs::compIndex], nullptr);
}

void CanvasSelection::clear()
{
    const ScopedRepaint repaint (canvas, *this);
    selected.clear();

    if (canvas.getGUIState().isValid())
        canvas.getGUIState().setProperty (IDs::selectedComp, 0, nullptr);
}

void CanvasSelection::forget (const juce::ValueTree& node)
{
    selected.erase (std::remove (selected.begin(), selected.end(), node), selected.end());
}

bool CanvasSelection::contains (int compIndex) const
{
    const auto node = canvas.getComponentStateByCompIndex (compIndex);
    return node.isValid() && std::find (selected.begin(), selected.end(), node) != selected.end();
}

std::vector<juce::ValueTree> CanvasSelection::getNodes() const
{
    if (! selected.empty())
        return selected;

    const auto shown = canvas.getComponentStateByCompIndex (canvas.getGUIState()[IDs::selectedComp]);
    return shown.isValid() ? std::vector<juce::ValueTree> { shown } : std::vector<juce::ValueTree>();
}

std::vector<int> CanvasSelection::getValidCompIndices() const
{
    std::vector<int> compIndices;

    for (const auto& node : getNodes())
        compIndices.push_back (node[IDs::compIndex]);

    return compIndices;
}

std::vector<juce::ValueTree> CanvasSelection::getShownNodes() const
{
    const auto compIndices = getValidCompIndices();
    const std::set<int> found (compIndices.begin(), compIndices.end());
    std::vector<juce::ValueTree> nodes;

    for (const auto* child : canvas.getChildren())
        if (const auto* control = dynamic_cast<const DesignControl*> (child);
            control != nullptr && control->isVisible() && found.count (control->getNode()[IDs::compIndex]) > 0)
            nodes.push_back (control->getNode());

    return nodes;
}

void CanvasSelection::remove (const juce::String& transactionName)
{
    const auto nodes = getNodes();
    clear();
    RUndoManager::newTransaction (transactionName);

    canvas.removeControls (nodes);
}

juce::Rectangle<int> CanvasSelection::getArea (const std::vector<juce::ValueTree>& nodes)
{
    juce::Rectangle<int> area;

    for (const auto& node : nodes)
    {
        const auto bounds = DesignFrame::getStoredBounds (node);
        area = area.isEmpty() ? bounds : area.getUnion (bounds);
    }

    return area;
}
