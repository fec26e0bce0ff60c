#include "designer/canvas/CanvasVisibility.h"
#include "designer/canvas/GUIView.h"
#include "model/interface/InterfaceVisibility.h"
#include "services/AutomaticChange.h"
#include "services/RUndoManager.h"

namespace
{
    constexpr auto presetBrowserPanel = "PRESET_BROWSER";
    constexpr auto inFrontOfAll = std::numeric_limits<int>::max(); // as browsers are in the finished plug-in

    /** The mode of the browsers that a control is linked to open; empty for any other link. */
    juce::String getLinkedBrowserMode (const juce::ValueTree& node)
    {
        const auto linkID = node[IDs::linkID].toString();

        for (const juce::String mode : { "preset", "expansion" })
            if (linkID.equalsIgnoreCase (mode + "BrowserToggle") || linkID.equalsIgnoreCase ("toggle" + mode + "Browser"))
                return mode;

        return {};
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

    const auto isTryingOut = canvas.isPreviewModeOn() || canvas.isTestModeOn();
    const auto nodes = canvas.getControlNodes();
    InterfaceVisibility visibility (canvas.getGUIState(), nodes,
                                    isTryingOut ? InterfaceVisibility::Use::preview : InterfaceVisibility::Use::design);
    std::vector<std::pair<int, DesignControl*>> controls;

    for (const auto& node : nodes)
    {
        auto* control = canvas.findControl (node);

        if (control == nullptr)
            continue;

        const auto look = visibility.getLook (node);
        const auto takesMouse = look.isVisible && (isTryingOut || ! look.isLocked);
        // others fade their pictures
        const auto ownOpacity = node.hasType (IDs::ASSETBROWSER) ? (float) node.getProperty (IDs::opacity, 1.0f) : 1.0f;

        control->setVisible (look.isVisible);
        control->setAlpha (look.isVisible ? look.opacity * ownOpacity : 1.0f);
        control->setInterceptsMouseClicks (takesMouse, takesMouse);
        controls.emplace_back (isTryingOut && node.hasType (IDs::ASSETBROWSER) ? inFrontOfAll : look.height, control);
    }

    stack (canvas, controls);
}

bool CanvasVisibility::dependsOn (const juce::ValueTree& node, const juce::Identifier& property)
{
    if (LayerTree::isLayerOrGroup (node))
        return property == IDs::layerVisible || property == IDs::layerLocked || property == IDs::opacity;

    return property == IDs::parentTabId || property == IDs::parentPanelId || property == IDs::layerID || property == IDs::visible
        || property == IDs::activeTabIndex || property == IDs::tabId || property == IDs::panelId
        || property == IDs::expanded || (property == IDs::opacity && node.hasType (IDs::ASSETBROWSER));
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
juce::UndoManager* CanvasVisibility::getHistory() const
{
    return canvas.isPreviewModeOn() || canvas.isTestModeOn() ? nullptr : RUndoManager::get();
}

void CanvasVisibility::togglePanel (const juce::String& panelId, bool show)
{
    if (panelId.isEmpty())
        return;

    const Pause pause (*this);

    if (panelId == presetBrowserPanel)
    {
        showBrowsers ("preset", show);
        return;
    }

    showPanel (canvas.getControlNodes(), panelId, show, getHistory());
}

void CanvasVisibility::showBrowsers (const juce::String& mode, bool show)
{
    for (auto& node : canvas.getControlNodes())
        if (node.hasType (IDs::ASSETBROWSER) && node.getProperty (IDs::browserMode, "expansion") == mode)
            node.setProperty (IDs::visible, show, getHistory());
}

void CanvasVisibility::closeBrowsers (const juce::String& mode)
{
    const AutomaticChange playing;
    showBrowsers (mode, false);

    for (auto& node : canvas.getControlNodes())
        if (node[IDs::toggleState]
            && (getLinkedBrowserMode (node) == mode || (mode == "preset" && node[IDs::panelId] == presetBrowserPanel)))
            node.setProperty (IDs::toggleState, false, getHistory());
}

void CanvasVisibility::controlToggled (const juce::Identifier& type, int compIndex, bool isOn)
{
    const auto node = canvas.getComponentStateByCompIndex (compIndex);

    if (! (canvas.isPreviewModeOn() || canvas.isTestModeOn()) || ! node.hasType (type))
        return;

    const Pause pause (*this);
    const auto mode = getLinkedBrowserMode (node);

    {
        const AutomaticChange playing; // what is opened to try it out is no work
        togglePanel (node[IDs::panelId], isOn);

        if (mode.isNotEmpty() && isOn)
            closeBrowsers (mode == "preset" ? "expansion" : "preset");

        if (mode.isNotEmpty())
            showBrowsers (mode, isOn);
    }

    if (const auto linkID = node[IDs::linkID].toString(); mode.isEmpty() && linkID.isNotEmpty() && canvas.onParameterToggled != nullptr)
        canvas.onParameterToggled (linkID, isOn ? 1.0f : 0.0f);
}

void CanvasVisibility::staticImageToggled (int compIndex, bool isOn)
{
    if (const auto node = canvas.getComponentStateByCompIndex (compIndex); canvas.isPreviewModeOn() && node.hasType (IDs::STATICIMAGE))
    {
        const AutomaticChange playing;
        togglePanel (node[IDs::panelId], isOn);
    }
}

void CanvasVisibility::releaseMembers (const juce::ValueTree& removedNode)
{
    juce::StringArray tabIds, panelIds;

    if (const auto* kind = findControlKind (removedNode); kind != nullptr && kind->type == ControlType::panelContainer)
        panelIds.add (removedNode[IDs::panelId]);

    if (removedNode.hasType (IDs::TAB))
        tabIds.add (removedNode[IDs::tabId]);

    for (const auto& tab : removedNode.hasType (IDs::TABS) ? removedNode : removedNode.getChildWithName (IDs::TABS))
        tabIds.add (tab[IDs::tabId]);

    const Pause pause (*this);

    for (const auto& [membership, ids] : { std::pair (IDs::parentTabId, tabIds), std::pair (IDs::parentPanelId, panelIds) })
    {
        if (ids.joinIntoString ({}).isEmpty())
            continue;

        for (auto& node : canvas.getControlNodes())
            if (const auto id = node[membership].toString(); id.isNotEmpty() && ids.contains (id))
                node.setProperty (membership, "", RUndoManager::get());
    }
}
