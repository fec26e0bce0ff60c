#include "designer/canvas/CanvasVisibility.h"
#include "designer/canvas/GUIView.h"
#include "services/RUndoManager.h"

namespace
{
    constexpr auto presetBrowserPanel = "PRESET_BROWSER";

    /** What a layer and the groups around it make of its controls. */
    struct LayerLook
    {
        bool isVisible = true, isLocked = false;
        float opacity = 1.0f;
        int position = 0; // 0 is the frontmost
    };

    using LayerLooks = std::unordered_map<juce::String, LayerLook>;

    void collectLooks (const juce::ValueTree& parent, const LayerLook& outer, LayerLooks& looks)
    {
        for (const auto& child : parent)
        {
            const LayerLook look { outer.isVisible && child.getProperty (IDs::layerVisible, true), outer.isLocked || child[IDs::layerLocked],
                                   outer.opacity * (float) child.getProperty (IDs::opacity, 1.0), (int) looks.size() };

            if (child.hasType (IDs::LAYER))
                looks.emplace (child[IDs::layerID].toString(), look);
            else if (child.hasType (IDs::LAYERGROUP))
                collectLooks (child, look, looks);
        }
    }

    bool isContainer (const juce::ValueTree& node)
    {
        const auto type = findControlKind (node)->type;
        return type == ControlType::panelContainer || type == ControlType::tabbedContainer;
    }

    /** Tells which tabs and panels are open, with everything around them. */
    class Containers
    {
    public:
        /** Folded panels are open only while the interface is being tried out. */
        Containers (const std::vector<juce::ValueTree>& nodes, bool isTryingOut)
        {
            for (const auto& node : nodes)
            {
                if (findControlKind (node)->type == ControlType::panelContainer)
                    panels.try_emplace (node[IDs::panelId].toString(), Place { node, isTryingOut || node.getProperty (IDs::expanded, true) });

                for (const auto& tab : node.getChildWithName (IDs::TABS))
                    tabs.try_emplace (tab[IDs::tabId].toString(), Place { node, tab[IDs::tabId] == CanvasVisibility::getShownTabId (node) });
            }
        }

        bool show (const juce::ValueTree& node)
        {
            const auto tab = node[IDs::parentTabId].toString(), panel = node[IDs::parentPanelId].toString();

            if (tab.isNotEmpty())
                if (const auto found = tabs.find (tab); found == tabs.end() || ! isOpen (found->second))
                    return false;

            const auto found = panel.isNotEmpty() ? panels.find (panel) : panels.end();
            return found == panels.end() || isOpen (found->second);
        }

    private:
        struct Place
        {
            juce::ValueTree container;
            bool isOpen = true, isDecided = false;
        };

        bool isOpen (Place& place)
        {
            if (! std::exchange (place.isDecided, true)) // before looking further: containers can hold each other
                place.isOpen = place.isOpen && place.container.getProperty (IDs::visible, true) && show (place.container);

            return place.isOpen;
        }

        std::unordered_map<juce::String, Place> tabs, panels;
    };

    /** Controls without a layer lie lowest, and members of containers above all containers. */
    int getHeight (const juce::ValueTree& node, const LayerLook* layer, int numLayers)
    {
        if (layer == nullptr)
            return 0;

        const auto isMember = node[IDs::parentTabId].toString().isNotEmpty() || node[IDs::parentPanelId].toString().isNotEmpty();
        return numLayers - layer->position + (isMember && ! isContainer (node) ? numLayers : 0);
    }

    void stack (GUIView& canvas, std::vector<std::pair<int, DesignControl*>>& controls)
    {
        std::stable_sort (controls.begin(), controls.end(), [] (const auto& a, const auto& b)    { return a.first < b.first; });
        int position = 0;

        for (const auto& [height, control] : controls)
            if (auto* there = canvas.getChildComponent (position++); there != control)
                control->toBehind (there);
    }
}

//==============================================================================
void CanvasVisibility::update()
{
    isOld = false;

    LayerLooks layers;
    collectLooks (canvas.getGUIState().getChildWithName (IDs::LAYERS), {}, layers);

    const auto nodes = canvas.getControlNodes();
    const auto isTryingOut = canvas.isPreviewModeOn() || canvas.isTestModeOn();
    Containers containers (nodes, isTryingOut);
    std::vector<std::pair<int, DesignControl*>> controls;

    for (const auto& node : nodes)
    {
        auto* control = canvas.findControl (node);

        if (control == nullptr)
            continue;

        const auto found = layers.find (node[IDs::layerID].toString());
        const auto* layer = found != layers.end() ? &found->second : nullptr;
        const auto look = layer != nullptr ? *layer : LayerLook();

        const auto isVisible = node.getProperty (IDs::visible, true) && look.isVisible && containers.show (node);
        const auto takesMouse = isVisible && (isTryingOut || ! look.isLocked);

        control->setVisible (isVisible);
        control->setAlpha (isVisible ? juce::jlimit (0.0f, 1.0f, look.opacity) : 1.0f);
        control->setInterceptsMouseClicks (takesMouse, takesMouse);
        controls.emplace_back (getHeight (node, layer, (int) layers.size()), control);
    }

    stack (canvas, controls);
}

bool CanvasVisibility::dependsOn (const juce::ValueTree& node, const juce::Identifier& property)
{
    if (LayerTree::isLayerOrGroup (node))
        return property == IDs::layerVisible || property == IDs::layerLocked || property == IDs::opacity;

    return property == IDs::parentTabId || property == IDs::parentPanelId || property == IDs::layerID || property == IDs::visible
        || property == IDs::activeTabIndex || property == IDs::tabId || property == IDs::panelId
        || property == IDs::expanded;
}

juce::String CanvasVisibility::getShownTabId (const juce::ValueTree& container)
{
    return container.getChildWithName (IDs::TABS).getChild (container[IDs::activeTabIndex])[IDs::tabId];
}

bool CanvasVisibility::isWaiting() const    { return numPauses > 0 || RUndoManager::get()->isPerformingUndoRedo(); }

void CanvasVisibility::changed()
{
    isOld = true;
    catchUp();
}

void CanvasVisibility::catchUp()
{
    if (isOld && ! isWaiting())
        update();
}

//==============================================================================
void CanvasVisibility::togglePanel (const juce::String& panelId, bool show)
{
    if (panelId.isEmpty())
        return;

    const Pause pause (*this);
    auto* undoManager = RUndoManager::get();

    if (panelId == presetBrowserPanel)
    {
        showBrowsers ("preset", show);
        return;
    }

    auto nodes = canvas.getControlNodes();
    const auto isPanel = [] (const juce::ValueTree& node)    { return findControlKind (node)->type == ControlType::panelContainer; };
    const auto found = std::find_if (nodes.begin(), nodes.end(), [&] (const auto& node)    { return isPanel (node) && node[IDs::panelId] == panelId; });

    if (found == nodes.end())
        return;

    auto panel = *found;
    const auto group = panel[IDs::panelToggleGroup].toString();

    // the others of its group close, and the buttons that opened them go off
    for (auto& other : nodes)
    {
        if (! show || group.isEmpty() || other == panel || ! isPanel (other) || other[IDs::panelToggleGroup] != group)
            continue;

        other.setProperty (IDs::visible, false, undoManager);

        for (auto& button : nodes)
            if (button.hasType (IDs::BUTTON) && button[IDs::panelId] == other[IDs::panelId])
                button.setProperty (IDs::toggleState, false, undoManager);
    }

    panel.setProperty (IDs::visible, show, undoManager); // last: the panel itself closes others too, without undo
}

void CanvasVisibility::showBrowsers (const juce::String& mode, bool show)
{
    for (auto& node : canvas.getControlNodes())
        if (node.hasType (IDs::ASSETBROWSER) && node.getProperty (IDs::browserMode, "expansion") == mode)
            node.setProperty (IDs::visible, show, RUndoManager::get());
}

void CanvasVisibility::controlToggled (const juce::Identifier& type, int compIndex, bool isOn)
{
    const auto node = canvas.getComponentStateByCompIndex (compIndex);

    if (! (canvas.isPreviewModeOn() || canvas.isTestModeOn()) || ! node.hasType (type))
        return;

    const Pause pause (*this);
    togglePanel (node[IDs::panelId], isOn);

    const auto linkID = node[IDs::linkID].toString();
    const auto isOneOf = [&linkID] (const char* name, const char* otherName)    { return linkID.equalsIgnoreCase (name) || linkID.equalsIgnoreCase (otherName); };

    if (isOneOf ("expansionBrowserToggle", "toggleExpansionBrowser"))
    {
        showBrowsers ("expansion", isOn);

        if (isOn)
            showBrowsers ("preset", false);
    }
    else if (isOneOf ("presetBrowserToggle", "togglePresetBrowser"))
    {
        if (isOn)
            showBrowsers ("expansion", false);

        showBrowsers ("preset", isOn);
    }
    else if (linkID.isNotEmpty() && canvas.onParameterToggled != nullptr)
    {
        canvas.onParameterToggled (linkID, isOn ? 1.0f : 0.0f);
    }
}

void CanvasVisibility::staticImageToggled (int compIndex, bool isOn)
{
    if (const auto node = canvas.getComponentStateByCompIndex (compIndex); canvas.isPreviewModeOn() && node.hasType (IDs::STATICIMAGE))
        togglePanel (node[IDs::panelId], isOn);
}

void CanvasVisibility::releaseMembers (const juce::ValueTree& removedNode)
{
    juce::StringArray tabIds;

    if (removedNode.hasType (IDs::TAB))
        tabIds.add (removedNode[IDs::tabId]);

    for (const auto& tab : removedNode.hasType (IDs::TABS) ? removedNode : removedNode.getChildWithName (IDs::TABS))
        tabIds.add (tab[IDs::tabId]);

    tabIds.removeEmptyStrings();

    if (tabIds.isEmpty())
        return;

    const Pause pause (*this);

    for (auto& node : canvas.getControlNodes())
        if (tabIds.contains (node[IDs::parentTabId].toString()))
            node.setProperty (IDs::parentTabId, "", RUndoManager::get());
}
