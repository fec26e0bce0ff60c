#pragma once

#include "designer/controls/SliderDesign.h"

class RFaderDesign final : public SliderDesign
{
public:
    explicit RFaderDesign (juce::ValueTree controlNode);

private:
    std::unique_ptr<juce::Slider> createSlider() override;
};
