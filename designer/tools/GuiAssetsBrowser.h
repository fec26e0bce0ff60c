/*
 * A panel titled Assets, with its behaviour taken from StandInPanel.
 */
#pragma once

#include "widgets/StandInPanel.h"

class GuiAssetsBrowser final : public StandInPanel
{
public:
    GuiAssetsBrowser() : StandInPanel ("Assets") {}
};
