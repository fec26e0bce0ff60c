#pragma once

#include "widgets/StandInPanel.h"

/** The marketplace's tab on the settings page. */
class MarketplaceSettings final : public StandInPanel
{
public:
    MarketplaceSettings() : StandInPanel ("Marketplace Settings") {}
};
