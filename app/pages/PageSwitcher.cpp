#include "app/pages/PageSwitcher.h"

#include "engine/AudioModuleManager.h"

PageSwitcher::PageSwitcher (juce::Component& windowToFill, Pages& pagesToShow, AudioModuleManager& engineToSwitch)
    : window (windowToFill), pages (pagesToShow), engine (engineToSwitch)
{
}

void PageSwitcher::setPage (AppNavigation::Page page)
{
    currentPage = page;

    const auto show = [page] (juce::Component* component, std::initializer_list<AppNavigation::Page> onPages)
    {
        if (component != nullptr)
            component->setVisible (std::find (onPages.begin(), onPages.end(), page) != onPages.end());
    };

    show (pages.homePage.get(), { AppNavigation::homePage });
    show (pages.guiDesigner.get(), { AppNavigation::guiDesignerPage, AppNavigation::fxEditorPage, AppNavigation::synthEditorPage });
    show (pages.mappingEditor.get(), { AppNavigation::sampleEditorPage });
    show (pages.expansionBrowser.get(), { AppNavigation::expansionsPage });
    show (pages.playground.get(), { AppNavigation::playgroundPage });
    show (pages.marketplace.get(), { AppNavigation::marketplacePage });
    show (pages.settingsPanel.get(), { AppNavigation::settingsPage });

    if (page == AppNavigation::synthEditorPage)
        engine.moduleType = AudioModuleManager::synthModule;

    layOut();
}

void PageSwitcher::setRightDockShown (bool isShown)    { rightDockCollapsed = ! isShown; layOut(); }
void PageSwitcher::setLeftPanelShown (bool isShown)    { leftPanelCollapsed = ! isShown; layOut(); }
void PageSwitcher::dockTabChanged (int) {}

void PageSwitcher::layOut()
{
    auto area = window.getLocalBounds();

    if (pages.menuBar != nullptr)
        pages.menuBar->setBounds (area.removeFromTop (28));

    if (pages.topBar != nullptr)
        pages.topBar->setBounds (area.removeFromTop (40));

    if (pages.navigation != nullptr)
        pages.navigation->setBounds (area.removeFromTop (50));

    for (auto* page : std::initializer_list<juce::Component*> { pages.homePage.get(), pages.guiDesigner.get(), pages.mappingEditor.get(),
                                                                pages.expansionBrowser.get(), pages.playground.get(), pages.marketplace.get(),
                                                                pages.settingsPanel.get() })
        if (page != nullptr)
            page->setBounds (area);
}
