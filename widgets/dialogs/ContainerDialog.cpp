#include "widgets/dialogs/ContainerDialog.h"

#include "widgets/dialogs/NewWindowPlace.h"
#include "widgets/themes/Palette.h"

ContainerDialog::ContainerDialog (const juce::String& title, std::unique_ptr<juce::Component> sizedContent)
    : DialogWindow (title, DarkColors::background, true)
{
    setUsingNativeTitleBar (true);
    setContentOwned (sizedContent.release(), true);
    setResizable (false, false);
    centreWithSize (getWidth(), getHeight());
    holdNewWindowInPlace (*this);
}

void ContainerDialog::styleTitle (juce::Label& label)
{
    label.setFont (juce::FontOptions (18.0f, juce::Font::bold));
    label.setJustificationType (juce::Justification::centred);
}
