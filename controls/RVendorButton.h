#pragma once

/** Asks for the name and address of whoever made the plug-in. */
class RVendorButton : public juce::TextButton
{
public:
    RVendorButton() : TextButton ("Info", "Display Vendor Info") {}

private:
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RVendorButton)
};
