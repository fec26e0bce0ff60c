#pragma once

#include "designer/tools/templates/TemplateBrowser.h"

/** Holds the template browser below the canvas, and remembers from run to run whether it is open. */
class TemplateDrawer final : public juce::Component
{
public:
    TemplateDrawer();

    bool isExpanded() const    { return browser.isVisible(); }
    void setExpanded (bool);

    static juce::File getStateFile();

    void paint (juce::Graphics&) override;
    void resized() override;

    std::function<void (bool)> onExpandedChanged;
    TemplateBrowser browser;

private:
    void show (bool isOpen);

    juce::TextButton header;
};
