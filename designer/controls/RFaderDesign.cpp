#include "designer/controls/RFaderDesign.h"
#include "controls/ControlFactory.h"
#include "designer/controls/ControlPictures.h"

namespace
{
    const PictureReplacement replacement { "default_vertfader", "Select replacement fader asset...",
                                           "The new fader asset has been applied to this component." };
}

RFaderDesign::RFaderDesign (juce::ValueTree controlNode)
    : SliderDesign (std::move (controlNode), "Moving fader", { IDs::opacity, IDs::linkID })
{
    frame.showsLink = true;
    frame.setMenu ("Fader Actions:", { frame.duplicateItem ("Duplicate Fader"),
                                       frame.disconnectItem(),
                                       replacement.createMenuItem (frame, *this, node),
                                       frame.removeItem ("Remove Fader") });
}

std::unique_ptr<juce::Slider> RFaderDesign::createSlider()
{
    return ControlFactory::createFader (node, findControlPicture (node, { IDs::faderImageName, IDs::faderImagePath }));
}
