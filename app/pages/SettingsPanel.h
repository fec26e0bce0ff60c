#pragma once

#include "app/pages/StandInPage.h"

class SettingsPanel final : public StandInPage
{
public:
    explicit SettingsPanel (juce::AudioDeviceManager&) : StandInPage ("Settings") {}
};
