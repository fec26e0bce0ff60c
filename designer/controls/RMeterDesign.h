#pragma once

#include "designer/controls/DesignControl.h"

class RMeterDesign final : public DesignControl
{
public:
    explicit RMeterDesign (juce::ValueTree controlNode);

    void rebuild() override;
};
