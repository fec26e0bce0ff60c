#pragma once

#include "designer/containers/ContainerManagerWindow.h"
#include "designer/controls/DesignControl.h"

/** A titled box. Other controls belong to it by its panelId; the canvas shows, hides and moves them with it.

    A press on its header folds it while the interface is designed: then only the header is left, and its members hide.
*/
class RPanelContainerDesign final : public DesignControl
{
public:
    explicit RPanelContainerDesign (juce::ValueTree controlNode);

    void rebuild() override;

    /** Of the panels in a group one is open at a time: this one, if it is visible. Can't be undone. */
    void hideOthersOfGroup();

    bool hitTest (int x, int y) override;
    void paint (juce::Graphics&) override;

private:
    void nodeChanged (const juce::Identifier& property) override;
    bool isFolded() const;
    void setExpanded (bool);
    void updateMenu();
    DesignFrame::MenuItem createAssetMenu();
    void rename();

    std::unique_ptr<ContainerManagerWindow> manager;
};
