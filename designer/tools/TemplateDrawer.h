/*
 * Two panels titled Templates, of which the drawer owns a browser. The callback for changed
 * templates is static, so one function serves all browsers.
 */
#pragma once

#include "widgets/StandInPanel.h"

class TemplateBrowser final : public StandInPanel
{
public:
    TemplateBrowser() : StandInPanel ("Templates") {}

    void refresh() {}

    /** Called by every browser after the saved templates changed. */
    inline static std::function<void()> onTemplatesChanged;
};

class TemplateDrawer final : public StandInPanel
{
public:
    TemplateDrawer() : StandInPanel ("Templates") {}

    bool isExpanded() const    { return false; }

    std::function<void (bool)> onExpandedChanged;
    TemplateBrowser browser;
};
