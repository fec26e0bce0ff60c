#pragma once

#include "app/pages/Pages.h"

class AudioModuleManager;
class DeviceCallback;

/** Shows one page at a time, with the panels that go with it. */
class PageSwitcher
{
public:
    PageSwitcher (juce::Component& window, Pages&, AudioModuleManager&, DeviceCallback&);

    void setPage (AppNavigation::Page);
    AppNavigation::Page getCurrentPage() const noexcept    { return currentPage; }

    /** What the user hides stays hidden on the other pages, but for those that open the left panel themselves. */
    void setRightDockShown (bool);
    void setLeftPanelShown (bool);
    bool isRightDockShown() const noexcept                 { return ! rightDockCollapsed; }
    bool isLeftPanelShown() const noexcept                 { return ! leftPanelCollapsed; }

    /** Shows the page that belongs to a tab of the dock. */
    void dockTabChanged (int tab);

    void layOut();

private:
    void showPage();
    void showLeftPanel();
    void showRightDock();
    void fillRightDock();

    juce::Component& window;
    Pages& pages;
    AudioModuleManager& engine;
    DeviceCallback& deviceCallback;
    AppNavigation::Page currentPage = AppNavigation::homePage;
    bool rightDockCollapsed = false, leftPanelCollapsed = false;
};
