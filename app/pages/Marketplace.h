#pragma once

#include "app/pages/StandInPage.h"

class Marketplace final : public StandInPage
{
public:
    Marketplace() : StandInPage ("Marketplace") {}
};
