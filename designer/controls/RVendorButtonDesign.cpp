#include "designer/controls/RVendorButtonDesign.h"
#include "controls/ControlFactory.h"

RVendorButtonDesign::RVendorButtonDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Moving Vendor Button",
                     { IDs::buttonOffColor, IDs::buttonOnColor, IDs::textOffColor, IDs::textOnColor,
                       IDs::borderColor, IDs::vendorName, IDs::vendorUrl })
{
    frame.selectsOnRightPress = true;
    frame.setMenu ("Vendor Button Actions:", { frame.duplicateItem ("Duplicate Button"), frame.removeItem ("Remove Button") });
}

void RVendorButtonDesign::rebuild()
{
    button = show (std::make_unique<RVendorButton>());
    ControlFactory::applyLook (*button, node);
    frame.completeStoredSize();
}

void RVendorButtonDesign::nodeChanged (const juce::Identifier& property)
{
    if (property == IDs::toggleState && button != nullptr)
        button->setToggleState (node[IDs::toggleState], juce::dontSendNotification);
}
