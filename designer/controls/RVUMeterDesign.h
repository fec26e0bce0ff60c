#pragma once

#include "designer/controls/DesignControl.h"

class RVUMeterDesign final : public DesignControl
{
public:
    explicit RVUMeterDesign (juce::ValueTree controlNode);

    void rebuild() override;
};
