#pragma once

/** Tabs at the top that are dark in both themes. */
class DarkTabs final : public juce::TabbedComponent
{
public:
    /** For a bar without pages: the tab in front is orange. */
    static void setColours (juce::TabbedButtonBar&);

    /** Tabs that don't fit shrink to this share of their width before some go into a menu. */
    DarkTabs (int barDepth, double smallestScale);

    /** The page isn't owned. */
    void addPage (const juce::String& name, juce::Component&);
};
