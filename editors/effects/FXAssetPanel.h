#pragma once

#include "widgets/StandInPanel.h"

class FXAssetPanel final : public StandInPanel
{
public:
    FXAssetPanel() : StandInPanel ("Effects") {}

    std::function<void (juce::String templateName)> onTemplateSelected;
};
