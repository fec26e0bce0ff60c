#include "app/links/ConnectMode.h"

#include "app/links/PickedParameter.h"
#include "app/pages/PageSwitcher.h"
#include "services/RUndoManager.h"

/** The name under which a control is known to its connections; it stays with the control. */
static juce::String getComponentID (juce::ValueTree control)
{
    if (control[IDs::connectionComponentID].toString().isEmpty())
        control.setProperty (IDs::connectionComponentID, "gui_comp_" + control[IDs::compIndex].toString(), RUndoManager::get());

    return control[IDs::connectionComponentID];
}

static RightDockPanel::ConnectMode getModeOfPage (AppNavigation::Page page)
{
    switch (page)
    {
        case AppNavigation::sampleEditorPage:   return RightDockPanel::connectSample;
        case AppNavigation::fxEditorPage:       return RightDockPanel::connectEffect;
        case AppNavigation::synthEditorPage:    return RightDockPanel::connectSynth;
        default:                                return RightDockPanel::connectOff;
    }
}

ConnectMode::ConnectMode (Pages& allPages, PageSwitcher& switcher) : pages (allPages), pageSwitcher (switcher) {}

//==============================================================================
void ConnectMode::connectToggled (bool isOn)
{
    if (pages.rightDockPanel == nullptr)
        return;

    pages.rightDockPanel->setConnectMode (getModeOfPage (pageSwitcher.getCurrentPage()));
    pages.rightDockPanel->setConnectArmed (isOn);
}

void ConnectMode::pageChanged()
{
    const auto mode = getModeOfPage (pageSwitcher.getCurrentPage());

    if (pages.rightDockPanel == nullptr || ! pages.rightDockPanel->isConnectArmed() || pages.rightDockPanel->getConnectMode() == mode)
        return;

    pages.rightDockPanel->setConnectMode (mode);
    modeChanged (true, mode);
}

void ConnectMode::modeChanged (bool isArmed, RightDockPanel::ConnectMode mode)
{
    if (pages.navigation != nullptr)
        pages.navigation->setConnectOn (isArmed); // the dock has switches of its own

    if (pages.synthEditor != nullptr) // in any mode: the user may have armed it on its page and switched off on another
    {
        pages.synthEditor->setConnectArmed (isArmed);
        pages.synthEditor->setWaitingForConnectionComponentID ({});
    }

    if (! isArmed || mode == RightDockPanel::connectOff)
        return;

    // an earlier choice counts only while nothing else is selected
    if (const auto selected = getSelectedControl(); selected.isValid())
        chooseControl (selected, mode);
    else if (getPendingIndex() > 0)
        chooseControl (pending, mode);
}

/** It keeps its link until there is a new one: the user may give up. */
void ConnectMode::chooseControl (const juce::ValueTree& controlNode, RightDockPanel::ConnectMode mode)
{
    pending = controlNode;

    if (mode == RightDockPanel::connectSynth && pages.synthEditor != nullptr)
        pages.synthEditor->setWaitingForConnectionComponentID (getComponentID (pending));
}

void ConnectMode::controlSelected (const juce::String& linkID, int compIndex)
{
    if (pages.rightDockPanel == nullptr || pages.guiDesigner == nullptr)
        return;

    const auto page = pageSwitcher.getCurrentPage();
    const auto mode = pages.rightDockPanel->getConnectMode();
    const auto isOnPanelPage = page == AppNavigation::fxEditorPage || page == AppNavigation::synthEditorPage;

    if (page == AppNavigation::fxEditorPage)
        pages.rightDockPanel->getFXPanel().navigateToParameter (linkID);
    else if (page == AppNavigation::synthEditorPage || page == AppNavigation::guiDesignerPage)
        pages.rightDockPanel->getSynthPanel().navigateToParameter (linkID);

    if (pages.rightDockPanel->isConnectArmed() && mode != RightDockPanel::connectOff)
    {
        if (const auto node = pages.guiDesigner->getCanvas().getComponentStateByCompIndex (compIndex); node.isValid())
        {
            chooseControl (node, isOnPanelPage ? getModeOfPage (page) : mode);

            if (isOnPanelPage)
                return;
        }
    }

    if (isOnPanelPage)
        pageSwitcher.setPage (AppNavigation::guiDesignerPage);
}

//==============================================================================
void ConnectMode::parameterPicked (const juce::String& key)
{
    if (pages.rightDockPanel == nullptr || ! pages.rightDockPanel->isConnectArmed()
        || pages.rightDockPanel->getConnectMode() == RightDockPanel::connectOff)
        return;

    if (getPendingIndex() == 0)
        pending = getSelectedControl();

    if (pending.isValid())
        link (getLinkIDForPickedKey (key));
}

void ConnectMode::layerParameterPicked (const juce::String& parameterID, const juce::String& layerId, const juce::String& moduleID)
{
    if (getPendingIndex() > 0 && pages.synthEditor != nullptr)
        link (pages.synthEditor->connectionManager.createLayerConnection (ParameterConnectionManager::parseLayerIndex (layerId),
                                                                          parameterID, moduleID, getComponentID (pending)));
    else
        finish();
}

void ConnectMode::link (const juce::String& linkID)
{
    RUndoManager::newTransaction ("Link control");

    if (pages.guiDesigner != nullptr)
        pages.guiDesigner->getCanvas().setComponentLinkID (getPendingIndex(), linkID);

    finish();
}

void ConnectMode::finish()
{
    pending = {};

    if (pages.rightDockPanel != nullptr)
        pages.rightDockPanel->setConnectArmed (false);
}

//==============================================================================
juce::ValueTree ConnectMode::getSelectedControl() const
{
    if (pages.guiDesigner == nullptr)
        return {};

    auto& canvas = pages.guiDesigner->getCanvas();
    return canvas.getComponentStateByCompIndex (canvas.getGUIState()[IDs::selectedComp]);
}

/** Where it stands now, counted from 1; 0 when it was deleted or belongs to another project. */
int ConnectMode::getPendingIndex() const
{
    return pages.guiDesigner != nullptr ? pages.guiDesigner->getCanvas().getGUIState().indexOf (pending) + 1 : 0;
}
