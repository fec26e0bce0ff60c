#include "controls/RTabs.h"

#include "model/IDs.h"

namespace
{
    struct Page final : juce::Component
    {
        explicit Page (juce::Colour pageColour) : colour (pageColour)
        {
            setOpaque (colour.isOpaque());
            setInterceptsMouseClicks (false, false);
        }

        void paint (juce::Graphics& g) override    { g.fillAll (colour); }

        const juce::Colour colour;
    };
}

RTabs::RTabs (const juce::ValueTree& node) : TabbedComponent (juce::TabbedButtonBar::TabsAtTop)
{
    setLookAndFeel (&look);
    setTabBarDepth (barDepth);
    setOutline (0);
    setInterceptsMouseClicks (false, true);
    setAlpha (node.getProperty (IDs::opacity, 1.0f));

    const auto pages = node.getChildWithName (IDs::TABS);

    for (int i = 0; i < pages.getNumChildren(); ++i)
    {
        const auto tab = pages.getChild (i);

        if (! tab.hasType (IDs::TAB))
            continue;

        const auto name = tab[IDs::tabName].toString(); // the framework drops tabs without one
        const auto colour = tab.getProperty (IDs::tabColor, "ff263238").toString();
        addTab (name.isNotEmpty() ? name : "Page " + juce::String (i + 1), juce::Colour::fromString (colour),
                new Page (juce::Colour::fromString (tab.getProperty (IDs::tabContentColor, colour).toString())), true);
    }

    if (getNumTabs() == 0)
        addTab ("Default Tab", juce::Colour (0xff222222), new juce::Component(), true);

    setCurrentTabIndex (juce::jlimit (0, getNumTabs() - 1, (int) node[IDs::activeTabIndex]), false);
}

RTabs::~RTabs()
{
    onTabChanged = nullptr; // the base removes its tabs one by one
    setLookAndFeel (nullptr);
}

void RTabs::currentTabChanged (int newIndex, const juce::String&)
{
    if (onTabChanged != nullptr)
        onTabChanged (newIndex);
}
