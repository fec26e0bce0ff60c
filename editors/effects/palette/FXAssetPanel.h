#pragma once

#include "editors/effects/palette/ComponentsTab.h"
#include "editors/effects/palette/ModulesTab.h"
#include "editors/effects/palette/TemplatesTab.h"

/** The effect palette: linked controls and sets of them to drag onto the canvas, and whole layouts to click. */
class FXAssetPanel final : public juce::Component
{
public:
    FXAssetPanel();

    std::function<void (const juce::String& templateName)> onTemplateSelected;

    /** 0 components, 1 templates, 2 modules. */
    void showTab (int index);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    ComponentsTab componentsTab;
    TemplatesTab templatesTab;
    ModulesTab modulesTab;
    const std::array<juce::Component*, 3> tabs { &componentsTab, &templatesTab, &modulesTab };
    juce::OwnedArray<juce::Button> tabButtons;
    juce::Label hint;
};
