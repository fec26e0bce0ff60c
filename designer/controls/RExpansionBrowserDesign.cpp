#include "designer/controls/RExpansionBrowserDesign.h"

RExpansionBrowserDesign::RExpansionBrowserDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Moving browser", { IDs::browserMode })
{
    frame.resizingEdges = DesignFrame::everyEdge;
    frame.sharesMenus = false;
    frame.fitDragged = [] (juce::Rectangle<int> proposed, DesignFrame::Zone)    { return proposed; };
}

void RExpansionBrowserDesign::rebuild()
{
    frame.setMenu (isPresetBrowser() ? "Preset Browser Actions:" : "Expansion Browser Actions:",
                   { frame.duplicateItem ("Duplicate"), frame.removeItem ("Remove") });
    repaint();
}

void RExpansionBrowserDesign::paint (juce::Graphics& g)
{
    const auto bounds = getLocalBounds().toFloat();

    g.setColour (juce::Colours::darkgrey);
    g.fillRoundedRectangle (bounds, 8.0f);
    g.setColour (juce::Colours::white.withAlpha (0.3f));
    g.drawRoundedRectangle (bounds.reduced (1.0f), 8.0f, 2.0f);

    g.setColour (juce::Colours::white.withAlpha (0.9f));
    g.setFont (juce::FontOptions (16.0f));
    g.drawText (isPresetBrowser() ? "Preset Browser" : "Expansion Browser", getLocalBounds().removeFromTop (30), juce::Justification::centred, true);
}
