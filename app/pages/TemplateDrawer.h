#pragma once

#include "app/pages/StandInPage.h"

class TemplateBrowser final : public StandInPage
{
public:
    TemplateBrowser() : StandInPage ("Templates") {}

    void refresh() {}

    /** Called by every browser after the saved templates changed. */
    inline static std::function<void()> onTemplatesChanged;
};

class TemplateDrawer final : public StandInPage
{
public:
    TemplateDrawer() : StandInPage ("Templates") {}

    bool isExpanded() const    { return false; }

    std::function<void (bool)> onExpandedChanged;
    TemplateBrowser browser;
};
