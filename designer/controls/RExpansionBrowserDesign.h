#pragma once

#include "designer/controls/DesignControl.h"

/** Where the finished plug-in shows its expansion packs, or its presets. */
class RExpansionBrowserDesign final : public DesignControl
{
public:
    explicit RExpansionBrowserDesign (juce::ValueTree controlNode);

    void rebuild() override;
    void paint (juce::Graphics&) override;

private:
    bool isPresetBrowser() const    { return node[IDs::browserMode] == "preset"; }
};
