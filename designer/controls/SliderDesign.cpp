#include "designer/controls/SliderDesign.h"

void SliderDesign::rebuild()
{
    slider = show (createSlider());
    slider->setRange (0.0, 1.0, 0.01);
    setParameterValue (node[IDs::componentValue]);

    if (DesignFrame::isLinked (node))
        slider->onValueChange = [this] { node.setProperty (IDs::componentValue, slider->getValue(), nullptr); };
}

void SliderDesign::nodeChanged (const juce::Identifier& property)
{
    if (property == IDs::componentValue)
        setParameterValue (node[IDs::componentValue]);
}

void SliderDesign::modeChanged()
{
    updateMouse();
    setParameterValue (node[IDs::componentValue]); // without a link, what was tried out is forgotten
}

void SliderDesign::setParameterValue (float value)
{
    if (slider != nullptr)
        slider->setValue (value, juce::dontSendNotification);
}
