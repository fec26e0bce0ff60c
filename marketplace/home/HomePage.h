#pragma once

#include "marketplace/home/HomePageLandingContent.h"

/** The program's first page: the way to the user's projects and to the marketplace. */
class HomePage final : public juce::Component
{
public:
    HomePage();

    std::function<void()> onNewProject, onOpenProject;

    void paint (juce::Graphics&) override;
    void resized() override;
    void visibilityChanged() override;

    HomePageLandingContent landingContent;

private:
    juce::Viewport viewport;
};
