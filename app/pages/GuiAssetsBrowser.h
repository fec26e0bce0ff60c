#pragma once

#include "app/pages/StandInPanel.h"

class GuiAssetsBrowser final : public StandInPanel
{
public:
    GuiAssetsBrowser() : StandInPanel ("Assets") {}
};
