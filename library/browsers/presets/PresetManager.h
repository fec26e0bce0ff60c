#pragma once

#include "widgets/StandInPanel.h"

/** The bar on which a preset is chosen. */
class PresetManager final : public StandInPanel
{
public:
    PresetManager() : StandInPanel ("Presets") {}
};
