#pragma once

#include "controls/RKnob.h"
#include "designer/controls/DesignControl.h"

class RKnobDesign final : public DesignControl
{
public:
    explicit RKnobDesign (juce::ValueTree controlNode);

    void rebuild() override;
    void setPreviewModeOn (bool isOn) override;
    void setParameterValue (float value) override;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void nodeChanged (const juce::Identifier& property) override;

    std::unique_ptr<RKnob> knob;
};
