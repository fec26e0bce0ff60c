#include "designer/containers/RTabbedContainerDesign.h"
#include "designer/canvas/GUIView.h"
#include "designer/containers/TabManagerWindow.h"

RTabbedContainerDesign::RTabbedContainerDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Moving tabbed container", { IDs::opacity })
{
    frame.resizingEdges = DesignFrame::everyEdge;
    frame.snapsToGrid = true;

    frame.onPress = [this] (const juce::MouseEvent& event)
    {
        if (! event.mods.isRightButtonDown())
            showTabAt (event.getPosition());

        return false; // it selects and drags the container as well
    };

    const auto manageTabs = [this] { (new TabManagerWindow (node))->enterModalState (true, nullptr, true); };

    frame.setMenu ("Tabbed Container Actions:", { createAssetMenu(),
                                                  { "Manage Tabs", manageTabs },
                                                  frame.duplicateItem ("Duplicate Tabbed Container"),
                                                  frame.removeItem ("Remove Tabbed Container") });
}

void RTabbedContainerDesign::rebuild()
{
    tabs = show (std::make_unique<RTabs> (node));
    tabs->setInterceptsMouseClicks (false, isLive());
    tabs->onTabChanged = [this] (int index) // the canvas follows it
    {
        if (frame.isPreviewModeOn())
            setTriedState (IDs::activeTabIndex, index);
        else
            node.setProperty (IDs::activeTabIndex, index, nullptr);
    };

    node.setProperty (IDs::activeTabIndex, tabs->getCurrentTabIndex(), nullptr);
    frame.completeStoredSize();
}

void RTabbedContainerDesign::nodeChanged (const juce::Identifier& property)
{
    if (property == IDs::activeTabIndex && tabs != nullptr)
        tabs->setCurrentTabIndex (node[property], false);
}

/** While the interface is designed, the tabs themselves get no clicks. */
void RTabbedContainerDesign::showTabAt (juce::Point<int> position)
{
    if (tabs == nullptr || position.y >= RTabs::barDepth)
        return;

    auto& bar = tabs->getTabbedButtonBar();

    for (int i = 0; i < bar.getNumTabs(); ++i)
        if (auto* button = bar.getTabButton (i); button->isVisible() && button->getBounds().contains (position))
            tabs->setCurrentTabIndex (i);
}

DesignFrame::MenuItem RTabbedContainerDesign::createAssetMenu()
{
    DesignFrame::MenuItem menu { "Add Asset to Current Tab", {} };
    int kind = 1;

    for (const auto& name : CanvasDrops::getTabMenu())
        menu.subItems.push_back ({ name, [this, kind = kind++]
        {
            if (auto* canvas = frame.findCanvas())
                canvas->addComponentToTab (frame.getCompIndex(), node[IDs::activeTabIndex], kind);
        } });

    return menu;
}
