#pragma once

#include "designer/controls/DesignControl.h"

/** What knobs and faders have in common: one value, which a link makes a parameter's. */
class SliderDesign : public DesignControl
{
public:
    void rebuild() final;
    void setParameterValue (float value) final;
    void parentHierarchyChanged() final;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) final;

protected:
    using DesignControl::DesignControl;

    virtual std::unique_ptr<juce::Slider> createSlider() = 0;

private:
    void nodeChanged (const juce::Identifier& property) final;
    void modeChanged() final;

    juce::Slider* slider = nullptr;
};
