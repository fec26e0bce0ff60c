#include "app/themes/DarkTabs.h"

DarkTabs::DarkTabs (int barDepth, double smallestScale) : TabbedComponent (juce::TabbedButtonBar::TabsAtTop)
{
    setTabBarDepth (barDepth);

    auto& bar = getTabbedButtonBar();
    bar.setMinimumTabScaleFactor (smallestScale);
    bar.setColour (juce::TabbedButtonBar::tabOutlineColourId, juce::Colour (0xff3a3a3a));
    bar.setColour (juce::TabbedButtonBar::frontOutlineColourId, juce::Colour (0xffff9500));
    bar.setColour (juce::TabbedButtonBar::tabTextColourId, juce::Colour (0xffaaaaaa));
    bar.setColour (juce::TabbedButtonBar::frontTextColourId, juce::Colour (0xffff9500));
}

void DarkTabs::addPage (const juce::String& name, juce::Component& page)    { addTab (name, juce::Colour (0xff222222), &page, false); }
