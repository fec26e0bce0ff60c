#pragma once

#include "app/pages/StandInPage.h"

class FXAssetPanel final : public StandInPage
{
public:
    FXAssetPanel() : StandInPage ("Effects") {}

    std::function<void (juce::String templateName)> onTemplateSelected;
};
