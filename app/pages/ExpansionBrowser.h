#pragma once

#include "app/pages/StandInPage.h"
#include "library/expansions/ExpansionManager.h"

class InstrumentParameters;

class ExpansionBrowser final : public StandInPage
{
public:
    ExpansionBrowser (ExpansionManager&, InstrumentParameters&) : StandInPage ("Expansions") {}

    std::function<void (Expansion*)> onExpansionSelected;
};
