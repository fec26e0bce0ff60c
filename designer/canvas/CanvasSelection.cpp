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

    bool takesClicks (const juce::Component& control)
    {
        bool takesAny = false, childrenTakeAny = false;
        control.getInterceptsMouseClicks (takesAny, childrenTakeAny);
        return control.isVisible() && takesAny;
    }
}

void CanvasSelection::select (int compIndex, bool toggle)
{
    const auto node = canvas.getComponentStateByCompIndex (compIndex);

    if (! node.isValid())
    {
        if (! toggle)
            clear();

        return;
    }

    const ScopedRepaint repaint (canvas, *this);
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

        selected.push_back (node);
    }

    canvas.getGUIState().setProperty (IDs::selectedComp, shownCompIndex, nullptr);

    if (canvas.onComponentSelected != nullptr)
        canvas.onComponentSelected (node[IDs::linkID].toString(), compIndex);
}

void CanvasSelection::selectAll()
{
    const ScopedRepaint repaint (canvas, *this);
    selected = canvas.getControlNodes();

    if (const auto shown = getShownNodes(); std::find (shown.begin(), shown.end(), inspected) == shown.end())
        inspectLastShown();
}

void CanvasSelection::selectWithin (juce::Rectangle<int> area)
{
    const ScopedRepaint repaint (canvas, *this);
    clear();

    for (const auto& node : canvas.getControlNodes())
        if (const auto bounds = DesignFrame::getStoredBounds (node); area.contains (bounds) || area.intersects (bounds))
            if (const auto* control = canvas.findControl (node); control != nullptr && takesClicks (*control))
                selected.push_back (node);

    if (! selected.empty())
        canvas.getGUIState().setProperty (IDs::selectedComp, selected.back()[IDs::compIndex], nullptr);
}

CanvasSelection::Addition::Addition (CanvasSelection& selectionToChange)
    : selection (selectionToChange), numBefore (selection.canvas.getGUIState().getNumChildren())
{
}

CanvasSelection::Addition::~Addition()
{
    const auto& gui = selection.canvas.getGUIState();
    std::vector<juce::ValueTree> added;

    for (int i = numBefore; i < gui.getNumChildren(); ++i)
        if (findControlKind (gui.getChild (i)) != nullptr)
            added.push_back (gui.getChild (i));

    if (added.empty())
        return;

    const ScopedRepaint repaint (selection.canvas, selection);
    selection.selected = std::move (added);
    selection.inspectLastShown();
}

void CanvasSelection::clear()
{
    const ScopedRepaint repaint (canvas, *this);
    selected.clear();
    inspected = {};

    if (canvas.getGUIState().isValid())
        canvas.getGUIState().setProperty (IDs::selectedComp, 0, nullptr);
}

void CanvasSelection::forget (const juce::ValueTree& node)
{
    selected.erase (std::remove (selected.begin(), selected.end(), node), selected.end());
}

void CanvasSelection::renumbered()
{
    if (inspected.isValid() && inspected.getParent() == canvas.getGUIState())
    {
        const juce::ScopedValueSetter<bool> setter (isUsersChoice, false);
        canvas.getGUIState().setProperty (IDs::selectedComp, inspected[IDs::compIndex], nullptr);
    }
    else
    {
        inspectLastShown();
    }
}

void CanvasSelection::inspectorChanged()
{
    const int compIndex = canvas.getGUIState()[IDs::selectedComp];
    inspected = canvas.getComponentStateByCompIndex (compIndex);

    if (isUsersChoice && inspected.isValid() && canvas.onComponentSelected != nullptr)
        canvas.onComponentSelected (inspected[IDs::linkID].toString(), compIndex);
}

/** Of several selected controls the inspector shows one that has a frame, if any has. */
void CanvasSelection::inspectLastShown()
{
    const auto shown = selected.empty() ? selected : getShownNodes();
    inspected = ! shown.empty() ? shown.back() : ! selected.empty() ? selected.back() : juce::ValueTree();

    const juce::ScopedValueSetter<bool> setter (isUsersChoice, false);
    canvas.getGUIState().setProperty (IDs::selectedComp, inspected.isValid() ? (int) inspected[IDs::compIndex] : 0, nullptr);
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

/** Those nodes whose controls are on the canvas and fulfil the condition. */
std::vector<juce::ValueTree> CanvasSelection::filter (std::vector<juce::ValueTree> nodes, bool (*isWanted) (const juce::Component&)) const
{
    std::set<int> wanted;

    for (const auto* child : canvas.getChildren())
        if (const auto* control = dynamic_cast<const DesignControl*> (child); control != nullptr && isWanted (*control))
            wanted.insert (control->getNode()[IDs::compIndex]);

    std::erase_if (nodes, [&] (const auto& node)
    {
        return wanted.count (node[IDs::compIndex]) == 0 || node.getParent() != canvas.getGUIState(); // it keeps its number
    });

    return nodes;
}

std::vector<juce::ValueTree> CanvasSelection::getShownNodes() const
{
    return filter (getNodes(), [] (const juce::Component& control) { return control.isVisible(); });
}

std::vector<juce::ValueTree> CanvasSelection::getEditableNodes() const    { return filter (getNodes(), takesClicks); }

void CanvasSelection::remove (const juce::String& transactionName)
{
    const auto all = getNodes();
    auto nodes = getEditableNodes();

    if (nodes.empty())
        return;

    clear();
    RUndoManager::newTransaction (transactionName);

    for (; ! nodes.empty(); nodes = filter (all, takesClicks)) // what only a removed container hid would now lie on the canvas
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
