#pragma once

#include "designer/controls/SliderDesign.h"

class RKnobDesign final : public SliderDesign
{
public:
    explicit RKnobDesign (juce::ValueTree controlNode);

private:
    std::unique_ptr<juce::Slider> createSlider() override;

    juce::Image strip;
};
