#include "controls/RVendorButton.h"

#include "services/web/WebAddress.h"
#include "widgets/dialogs/StyledAlertWindow.h"

class RVendorButton::InfoWindow final : public StyledAlertWindow
{
public:
    InfoWindow (const juce::String& vendorName, const juce::String& vendorUrl, juce::Component* owner)
        : StyledAlertWindow (vendorName, {}, juce::MessageBoxIconType::InfoIcon, owner),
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

RVendorButton::RVendorButton() : TextButton ("Info", "Display Vendor Info")    { setLookAndFeel (&look); }
RVendorButton::~RVendorButton()                                                { setLookAndFeel (nullptr); }

void RVendorButton::clicked()
{
    infoWindow = std::make_unique<InfoWindow> (vendorName, vendorUrl, getParentComponent());
    infoWindow->enterModalState (true, juce::ModalCallbackFunction::create ([button = SafePointer (this), window = infoWindow.get()] (int)
    {
        if (button != nullptr && button->infoWindow.get() == window)
            button->infoWindow.reset();
    }));
}
