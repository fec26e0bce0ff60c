/*
 * Puts the landing content into a viewport that scrolls vertically, hands its project buttons on
 * to the owner's callbacks, and asks for the catalogue again when the page is shown.
 */
#include "marketplace/home/HomePage.h"

HomePage::HomePage() : Component ("Home")
{
    // False because the content is a member here, which the viewport must not delete.
    viewport.setViewedComponent (&landingContent, false);
    viewport.setScrollBarsShown (true, false);
    viewport.setScrollBarThickness (10);
    addAndMakeVisible (viewport);
    setOpaque (true);

    landingContent.newProjectButton.onClick = [this] { juce::NullCheckedInvocation::invoke (onNewProject); };

    for (auto* button : { &landingContent.openProjectButton, &landingContent.browseProjectsButton })
        button->onClick = [this] { juce::NullCheckedInvocation::invoke (onOpenProject); };
}

void HomePage::paint (juce::Graphics& g)    { g.fillAll (ThemeManager::getInstance().getCurrentTheme().background); }

void HomePage::visibilityChanged()
{
    landingContent.forgetSearch();

    if (isVisible())
        landingContent.fetchCatalogue(); // the network may be back, or the address corrected
}

void HomePage::resized()
{
    viewport.setBounds (getLocalBounds());
    // Uses the full width: the scroll bar's 10 pixels fall within the content's margin of 20.
    landingContent.setSize (viewport.getWidth(), HomePageLandingContent::height);
}
