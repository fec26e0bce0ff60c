#pragma once

/** A click on it shows the name and address of whoever made the plug-in. */
class RVendorButton : public juce::TextButton
{
public:
    RVendorButton();
    ~RVendorButton() override;

    juce::String vendorName, vendorUrl;

private:
    void clicked() override;

    class InfoWindow;
    std::unique_ptr<InfoWindow> infoWindow;
    juce::LookAndFeel_V4 look; // the user's colours count, not the program's

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RVendorButton)
};
