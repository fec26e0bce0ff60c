#pragma once

#include "controls/RVendorButton.h"
#include "designer/controls/DesignControl.h"

/** In preview mode a click on it shows the vendor's name and address. */
class RVendorButtonDesign final : public DesignControl
{
public:
    explicit RVendorButtonDesign (juce::ValueTree controlNode);

    void rebuild() override;

private:
    void nodeChanged (const juce::Identifier& property) override;

    RVendorButton* button = nullptr;
};
