#include "widgets/themes/ApplicationLook.h"

#include <RobotoFontData.h>

ApplicationLook::ApplicationLook (juce::Component& mainComponent) : component (mainComponent)
{
    component.setLookAndFeel (&lookAndFeel);
    juce::LookAndFeel::setDefaultLookAndFeel (&lookAndFeel);
    lookAndFeel.setDefaultSansSerifTypeface (
        juce::Typeface::createSystemTypefaceFor (RobotoFontData::roboto_ttf, RobotoFontData::roboto_ttfSize));
}

ApplicationLook::~ApplicationLook()
{
    juce::LookAndFeel::setDefaultLookAndFeel (nullptr);
    component.setLookAndFeel (nullptr);
}
