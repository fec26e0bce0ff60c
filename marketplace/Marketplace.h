#pragma once

#include "widgets/StandInPage.h"

class Marketplace final : public StandInPage
{
public:
    Marketplace() : StandInPage ("Marketplace") {}
};
