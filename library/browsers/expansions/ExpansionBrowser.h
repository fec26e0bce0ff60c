#pragma once

#include "library/expansions/ExpansionManager.h"
#include "widgets/StandInPage.h"

class InstrumentParameters;

class ExpansionBrowser final : public StandInPage
{
public:
    ExpansionBrowser (ExpansionManager&, InstrumentParameters&) : StandInPage ("Expansions") {}

    std::function<void (Expansion*)> onExpansionSelected;
};
