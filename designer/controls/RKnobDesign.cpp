#include "designer/controls/RKnobDesign.h"
#include "designer/controls/ControlPictures.h"

namespace
{
    const ImageProperties strip { IDs::stripImageName, IDs::stripImagePath };

    const PictureReplacement replacement { { strip }, "default_knob", "Select replacement asset...",
                                           "The new asset has been applied to this component." };
}

RKnobDesign::RKnobDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Moving knob")
{
    frame.setMenu ("Knob Actions:", { frame.duplicateItem ("Duplicate Knob"),
                                      frame.disconnectItem(),
                                      frame.removeItem ("Remove Knob"),
                                      { "Replace Image/Asset", [this] { replacement.start (frame, *this, node); } } });
}

void RKnobDesign::rebuild()
{
    knob = std::make_unique<RKnob> (findControlPicture (node, strip, replacement.defaultName), node[IDs::frameHeight], node[IDs::opacity]);
    knob->setRange (0.0, 1.0, 0.01);
    knob->setInterceptsMouseClicks (frame.isPreviewModeOn(), frame.isPreviewModeOn());

    if (DesignFrame::isLinked (node))
        knob->onValueChange = [this] { node.setProperty (IDs::componentValue, knob->getValue(), nullptr); };

    addAndMakeVisible (*knob);
    frame.tidyStoredBounds();
    resized();
}

void RKnobDesign::nodeChanged (const juce::Identifier& property)
{
    if (property == IDs::componentValue)
        setParameterValue (node[IDs::componentValue]);
    else if (property == IDs::frameHeight || property == IDs::opacity || property == IDs::linkID || property == strip.name || property == strip.path)
        rebuild();
}

void RKnobDesign::setPreviewModeOn (bool isOn)
{
    DesignControl::setPreviewModeOn (isOn);

    if (knob != nullptr)
        knob->setInterceptsMouseClicks (isOn, isOn);
}

void RKnobDesign::setParameterValue (float value)
{
    if (knob != nullptr)
        knob->setValue (value, juce::dontSendNotification);
}

void RKnobDesign::paint (juce::Graphics& g)    { frame.paintOutline (g, true); }

void RKnobDesign::resized()
{
    if (knob != nullptr)
        knob->setBounds (getLocalBounds());
}
