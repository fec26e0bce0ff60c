#include "designer/controls/RKnobDesign.h"
#include "controls/ControlFactory.h"
#include "designer/controls/ControlPictures.h"

namespace
{
    const PictureReplacement replacement { "default_knob", "Select replacement asset...",
                                           "The new asset has been applied to this component." };
}

RKnobDesign::RKnobDesign (juce::ValueTree controlNode)
    : SliderDesign (std::move (controlNode), "Moving knob", { IDs::frameHeight, IDs::opacity, IDs::linkID })
{
    frame.showsLink = true;
    frame.setMenu ("Knob Actions:", { frame.duplicateItem ("Duplicate Knob"),
                                      frame.disconnectItem(),
                                      frame.removeItem ("Remove Knob"),
                                      replacement.createMenuItem (frame, *this, node) });
}

std::unique_ptr<juce::Slider> RKnobDesign::createSlider()
{
    frame.completeStoredSize();

    if (const auto found = findControlPicture (node, { IDs::stripImageName, IDs::stripImagePath }); found.isValid())
        strip = found; // a knob whose new picture can't be found keeps the old one

    return ControlFactory::createKnob (node, strip);
}
