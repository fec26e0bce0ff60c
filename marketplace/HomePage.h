#pragma once

#include "widgets/StandInPage.h"

class HomePage final : public StandInPage
{
public:
    HomePage() : StandInPage ("Home") {}

    std::function<void()> onNewProject, onOpenProject;
    std::function<void (juce::String path)> onOpenProjectFile;
};
