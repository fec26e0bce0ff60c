#pragma once

#include "controls/RTabs.h"
#include "designer/controls/DesignControl.h"

/** Tabs with a coloured page each. Other controls belong to a tab by its tabId; the canvas shows those of the current one. */
class RTabbedContainerDesign final : public DesignControl
{
public:
    explicit RTabbedContainerDesign (juce::ValueTree controlNode);

    void rebuild() override;

private:
    void childNodeChanged() override    { rebuild(); }
    void nodeChanged (const juce::Identifier& property) override;
    void showTabAt (juce::Point<int> position);
    DesignFrame::MenuItem createAssetMenu();

    RTabs* tabs = nullptr;
};
