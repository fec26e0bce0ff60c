#include "designer/controls/RVendorButtonDesign.h"
#include "services/WebAddress.h"

class RVendorButtonDesign::InfoWindow final : public juce::AlertWindow
{
public:
    InfoWindow (const juce::String& vendorName, const juce::String& vendorUrl, juce::Component* owner)
        : AlertWindow (vendorName, {}, juce::MessageBoxIconType::InfoIcon, owner),
          link (vendorUrl, createWebLink (vendorUrl))
    {
        link.setButtonText (link.getURL().toString (false));
        link.setFont (getLookAndFeel().getAlertWindowFont().withHeight (12.0f), false, juce::Justification::horizontallyCentred);
        link.setBounds (50, 50, 200, 25);

        linkArea.setSize (300, 125);
        linkArea.addAndMakeVisible (link);
        addCustomComponent (&linkArea);
        addButton ("Ok", 1, juce::KeyPress (juce::KeyPress::returnKey));
    }

private:
    juce::Component linkArea;
    juce::HyperlinkButton link;
};

RVendorButtonDesign::RVendorButtonDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Moving Vendor Button",
                     { IDs::buttonOffColor, IDs::buttonOnColor, IDs::textOffColor, IDs::textOnColor, IDs::borderColor })
{
    frame.selectsOnRightPress = true;
    frame.setMenu ("Vendor Button Actions:", { frame.duplicateItem ("Duplicate Button"), frame.removeItem ("Remove Button") });
}

RVendorButtonDesign::~RVendorButtonDesign() = default;

void RVendorButtonDesign::rebuild()
{
    button = show (std::make_unique<RVendorButton>());

    for (const auto& [id, property] : { std::pair<int, juce::Identifier> { juce::TextButton::buttonColourId, IDs::buttonOffColor },
                                        { juce::TextButton::buttonOnColourId, IDs::buttonOnColor },
                                        { juce::TextButton::textColourOffId, IDs::textOffColor },
                                        { juce::TextButton::textColourOnId, IDs::textOnColor },
                                        { juce::ComboBox::outlineColourId, IDs::borderColor } }) // the look draws its border with it
        button->setColour (id, getColour (property));

    button->setToggleable (true);
    button->setToggleState (node[IDs::toggleState], juce::dontSendNotification);
    button->onClick = [this] { launchVendorInfo(); };
    frame.completeStoredSize();
}

void RVendorButtonDesign::nodeChanged (const juce::Identifier& property)
{
    if (property == IDs::toggleState && button != nullptr)
        button->setToggleState (node[IDs::toggleState], juce::dontSendNotification);
}

void RVendorButtonDesign::launchVendorInfo()
{
    infoWindow = std::make_unique<InfoWindow> (node[IDs::vendorName].toString(), node[IDs::vendorUrl].toString(), getParentComponent());
    infoWindow->enterModalState (true, juce::ModalCallbackFunction::create ([control = SafePointer (this), window = infoWindow.get()] (int)
    {
        if (control != nullptr && control->infoWindow.get() == window)
            control->infoWindow.reset();
    }));
}
