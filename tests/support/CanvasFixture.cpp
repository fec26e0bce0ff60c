#include "library/templates/NewProjects.h"
#include "model/interface/InterfaceVisibility.h"
#include "services/RUndoManager.h"
#include "tests/support/CanvasFixture.h"

CanvasFixture::CanvasFixture (juce::ValueTree projectTree)
    : project (std::move (projectTree)), gui (project.getChildWithName (IDs::GUI)), instrument (project.getChildWithName (IDs::INSTRUMENT)),
      canvas (project, &keyboardState)
{
    RUndoManager::get()->clearUndoHistory();
    addAndMakeVisible (canvas);
    setSize (canvas.getWidth(), canvas.getHeight());
}

CanvasFixture::~CanvasFixture()    { RUndoManager::get()->clearUndoHistory(); }

juce::ValueTree CanvasFixture::createProject()    { return createBlankAppState(); }

juce::Rectangle<int> getBounds (const juce::ValueTree& node)    { return DesignFrame::getStoredBounds (node); }

/** The inspector shows one of the selected controls, and keys act on all of them that show and aren't locked. */
static juce::String findFaultOfSelection (GUIView& canvas)
{
    const auto selected = canvas.getValidSelectedCompIndices();
    const int inspected = canvas.getGUIState()[IDs::selectedComp];
    std::vector<juce::ValueTree> reachable;

    if (selected.empty() ? inspected != 0 : std::find (selected.begin(), selected.end(), inspected) == selected.end())
        return "the inspector shows " + juce::String (inspected) + ", which isn't selected";

    InterfaceVisibility visibility (canvas.getGUIState(), canvas.getControlNodes(), InterfaceVisibility::Use::design);

    for (const auto compIndex : selected)
    {
        const auto node = canvas.getComponentStateByCompIndex (compIndex);

        if (const auto look = visibility.getLook (node); look.isVisible && ! look.isLocked)
            reachable.push_back (node);
    }

    return canvas.isPreviewModeOn() || canvas.isTestModeOn() || canvas.getEditableSelection() == reachable
             ? juce::String() : "keys act on others than those that have a frame";
}

juce::String findDisagreement (GUIView& canvas)
{
    const auto& gui = canvas.getGUIState();
    std::map<ControlType, std::set<int>> indices;
    size_t numControls = 0;

    for (int i = 0; i < gui.getNumChildren(); ++i)
    {
        const auto child = gui.getChild (i);
        const auto name = child.getType().toString() + " at " + juce::String (i);

        const auto* kind = findControlKind (child);

        if (kind == nullptr)
            continue;

        if ((int) child[IDs::compIndex] != i + 1)
            return name + " has number " + child[IDs::compIndex].toString();

        const auto* control = canvas.findControl (child);

        if (control == nullptr)
            return name + " has no control";

        if (const auto expected = control->getShownBounds(); control->getBounds() != expected) // a browser that is tried out can be larger
            return name + " stands at " + control->getBounds().toString() + " instead of " + expected.toString();

        if (child[IDs::layerID].toString().isNotEmpty() && canvas.getComponentLayerIndex (i + 1) < 0)
            return name + " names a layer that is gone";

        if (kind->type != ControlType::visualEQ && kind->type != ControlType::browser && kind->type != ControlType::led)
            if (const int index = child[kind->indexProperty]; ! indices[kind->type].insert (index).second || index < 0)
                return name + " shares the index " + juce::String (index);

        ++numControls;
    }

    for (const auto& [type, used] : indices)
        if (*used.rbegin() != (int) used.size() - 1)
            return getControlKind (type).displayName + " indices have a gap";

    if (const auto fault = findFaultOfSelection (canvas); fault.isNotEmpty())
        return fault;

    size_t numShown = 0;

    for (const auto& kind : getControlKinds())
        numShown += canvas.getControls (kind.type).size();

    return numShown == numControls ? juce::String() : "controls without a node";
}

juce::ValueTree withoutNumbers (const juce::ValueTree& gui)
{
    auto copy = gui.createCopy();

    copy.removeChild (copy.getChildWithName (IDs::IMAGES), nullptr); // keeps what an undo may want back

    for (const auto& property : { IDs::selectedComp, IDs::activeLayerIndex })
        copy.removeProperty (property, nullptr);

    for (const LayerTree layers (copy); const auto& nodes : { layers.getLayers(), layers.getGroups() })
        for (auto node : nodes)
            for (const auto& property : { IDs::layerIndex, IDs::layerGroupExpanded })
                node.removeProperty (property, nullptr);

    for (auto child : copy)
    {
        child.removeProperty (IDs::compIndex, nullptr);

        if (const auto* kind = findControlKind (child))
            child.removeProperty (kind->indexProperty, nullptr);
    }

    return copy;
}
