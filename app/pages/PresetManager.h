#pragma once

#include "app/pages/StandInPage.h"

/** The bar on which a preset is chosen. */
class PresetManager final : public StandInPage
{
public:
    PresetManager() : StandInPage ("Presets") {}
};
