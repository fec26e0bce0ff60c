#include "widgets/themes/DarkTabs.h"

#include "widgets/themes/Palette.h"

DarkTabs::DarkTabs (int barDepth, double smallestScale) : TabbedComponent (juce::TabbedButtonBar::TabsAtTop)
{
    setTabBarDepth (barDepth);

    auto& bar = getTabbedButtonBar();
    bar.setMinimumTabScaleFactor (smallestScale);
    bar.setColour (juce::TabbedButtonBar::tabOutlineColourId, DarkColors::border);
    bar.setColour (juce::TabbedButtonBar::frontOutlineColourId, DarkColors::accent);
    bar.setColour (juce::TabbedButtonBar::tabTextColourId, juce::Colour (0xffaaaaaa));
    bar.setColour (juce::TabbedButtonBar::frontTextColourId, DarkColors::accent);
}

void DarkTabs::addPage (const juce::String& name, juce::Component& page)    { addTab (name, DarkColors::panelBg, &page, false); }
