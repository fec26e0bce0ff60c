#pragma once

#include "designer/controls/DesignControl.h"

class AppPresetBrowser;

/** Where the finished plug-in shows its expansion packs, or its presets. */
class RExpansionBrowserDesign final : public DesignControl
{
public:
    explicit RExpansionBrowserDesign (juce::ValueTree controlNode);
    ~RExpansionBrowserDesign() override;

    bool isPresetBrowserMode() const    { return node[IDs::browserMode] == "preset"; }

    void rebuild() override;

    /** While the interface is tried out it grows large enough to work in, as in the finished plug-in. */
    juce::Rectangle<int> getShownBounds() const override;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void parentHierarchyChanged() override    { ensurePresetBrowser(); }

    /** Templates keep both kinds of browser hidden: they cost nothing until they are opened. */
    bool isOpen() const    { return node.getProperty (IDs::visible, true); }

    void ensurePresetBrowser();
    void updateExpansionButtons();

    std::unique_ptr<AppPresetBrowser> presetBrowser;
    juce::OwnedArray<juce::TextButton> expansionButtons;
    juce::ScrollBar scrollBar { true };
};
