#include "widgets/themes/DarkTabs.h"

#include "widgets/themes/Palette.h"

void DarkTabs::setColours (juce::TabbedButtonBar& bar)
{
    bar.setColour (juce::TabbedButtonBar::tabOutlineColourId, DarkColors::border);
    bar.setColour (juce::TabbedButtonBar::frontOutlineColourId, DarkColors::accent);
    bar.setColour (juce::TabbedButtonBar::tabTextColourId, juce::Colour (0xffaaaaaa));
    bar.setColour (juce::TabbedButtonBar::frontTextColourId, DarkColors::accent);
}

DarkTabs::DarkTabs (int barDepth, double smallestScale) : TabbedComponent (juce::TabbedButtonBar::TabsAtTop)
{
    setTabBarDepth (barDepth);
    getTabbedButtonBar().setMinimumTabScaleFactor (smallestScale);
    setColours (getTabbedButtonBar());
}

void DarkTabs::addPage (const juce::String& name, juce::Component& page)    { addTab (name, DarkColors::panelBg, &page, false); }
